import { fetchUnnamed } from '~/platform/fetch_unnamed.ts';
import { webPictureAddress } from '~/platform/pictures/load_picture.ts';
import { largestPicture } from '~/platform/pictures/picture_limits.ts';
import { type AIClient, askServer, heard, noAnswer, parsed } from './ask_server.ts';
import { Patience } from './patience.ts';

/** A picture that exists only at the service, for a while, or in its answer. */
export interface MadePicture {
  /** To look at it. */
  readonly source: string;
  /** To keep it. Undefined when it can't be had any more. */
  readonly load: () => Promise<Blob | undefined>;
}

/** How many people choose from. */
const count = 6;

type RequestPictures = (
  client: AIClient,
  prompt: string,
  signal: AbortSignal,
) => Promise<readonly MadePicture[]>;

/** Pictures as OpenAI's service makes them: it answers with addresses. */
export const requestOpenAIPictures: RequestPictures = async (client, prompt, signal) => {
  const question = { prompt, n: count, size: '512x512' };
  const { data } = await ask(client, 'v1/images/generations', question, signal);
  return listed(data).flatMap(({ url }) => {
    const source = typeof url === 'string' ? webPictureAddress(url) : undefined;
    return source ? [{ source, load: () => loadPicture(source) }] : [];
  });
};

/** Pictures as Stability AI's service makes them: they come in its answer. */
export const requestStabilityAIPictures: RequestPictures = async (client, prompt, signal) => {
  const path = 'v1/generation/stable-diffusion-xl-1024-v1-0/text-to-image';
  const question = { text_prompts: [{ text: prompt }], samples: count };
  const { artifacts } = await ask(client, path, question, signal);
  return listed(artifacts).flatMap(({ base64 }) =>
    typeof base64 === 'string' && /^[A-Za-z0-9+/]+={0,2}$/.test(base64)
      ? [{ source: `data:image/png;base64,${base64}`, load: async () => pictureFrom(base64) }]
      : [],
  );
};

async function ask(client: AIClient, path: string, question: unknown, signal: AbortSignal) {
  const patience = new Patience(signal);
  try {
    const answer = await askServer(client, path, question, patience.signal);
    const json = parsed(await heard(answer.text(), patience.signal));
    if (typeof json !== 'object' || json === null) throw noAnswer();
    return json;
  } finally {
    patience.end();
  }
}

function listed(list: unknown): readonly Record<string, unknown>[] {
  if (!Array.isArray(list)) throw noAnswer();
  return list.filter((one) => typeof one === 'object' && one !== null);
}

async function loadPicture(url: string): Promise<Blob | undefined> {
  const found = await fetchUnnamed(url, { longest: 60_000, most: largestPicture + 1 });
  return found?.content;
}

const pictureFrom = (base64: string): Blob =>
  new Blob([Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0))]);
