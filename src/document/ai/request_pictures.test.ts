/*
 * Sends both kinds of picture request to a local server that is opened anew for each test, then
 * checks what arrived there and what was made of the reply. `ask` sets the reply before it sends,
 * and `service.asked` keeps what came in.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { requestOpenAIPictures, requestStabilityAIPictures } from './request_pictures.ts';
import { AIServerInTest } from './testing/ai_server_in_test.ts';

let service: AIServerInTest;
let server: string;
beforeEach(async () => {
  service = new AIServerInTest();
  server = await service.open();
});
afterEach(() => service.close());

const ask = (request: typeof requestOpenAIPictures, status: number, answer: unknown) => {
  service.respond = (response) => response.writeHead(status).end(JSON.stringify(answer));
  return request({ server, apiKey: 'sk-4711' }, 'A van', new AbortController().signal);
};

// The number 7 is dropped because it is no object, and the file address because
// `webPictureAddress` refuses it. The address in `revised_prompt` is never read.
test('takes the addresses alone from an answer, and none that leads out of the web', async () => {
  const data = [
    { revised_prompt: 'http://no.example/', url: 'https://a.example/1' },
    { url: 'file:///etc' },
    7,
  ];
  const pictures = await ask(requestOpenAIPictures, 200, { data });
  expect(pictures.map(({ source }) => source)).toEqual(['https://a.example/1']);
  expect(service.asked).toEqual([
    {
      path: '/v1/images/generations',
      key: 'Bearer sk-4711',
      body: { prompt: 'A van', n: 6, size: '512x512' },
    },
  ]);
});

// The second entry has letters outside base64, and the third has no text at all. The byte 0x89
// shows that each letter becomes one byte: as UTF-8 it would become two.
test('takes pictures out of an answer', async () => {
  const base64 = btoa('\x89PNG');
  const artifacts = [{ seed: 1, base64 }, { base64: '"><script>' }, {}];
  const pictures = await ask(requestStabilityAIPictures, 200, { artifacts });
  expect(pictures.map(({ source }) => source)).toEqual([`data:image/png;base64,${base64}`]);
  expect(new Uint8Array(await (await pictures[0]!.load())!.arrayBuffer())).toEqual(
    new Uint8Array([0x89, 0x50, 0x4e, 0x47]),
  );
  expect(service.asked).toMatchObject([
    {
      path: '/v1/generation/stable-diffusion-xl-1024-v1-0/text-to-image',
      body: { text_prompts: [{ text: 'A van' }], samples: 6 },
    },
  ]);
});

// The first two messages come from the server, with the key masked. The others have status 200,
// but lack the list or the object itself.
test.each([
  [requestOpenAIPictures, 400, { error: { message: 'Bad words' } }, 'Bad words'],
  [requestStabilityAIPictures, 400, { name: 'bad', message: 'Bad sk-4711' }, 'Bad •••'],
  [requestStabilityAIPictures, 200, { data: [] }, 'gave no answer'],
  [requestOpenAIPictures, 200, null, 'gave no answer'],
])('says what is wrong (%#)', async (request, status, answer, told) => {
  await expect(ask(request, status, answer)).rejects.toThrow(told);
});
