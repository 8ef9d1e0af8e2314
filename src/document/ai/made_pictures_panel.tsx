/*
 * Offers the picture services whose address is set, and turns a description into pictures to
 * choose from. A search gets the client, sends the request and maps each made picture to a result.
 * Choosing one hands `onPicked` a promise at once, while `keep` still loads and adds the picture
 * behind it.
 */
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { type AddedPicture, addChosenPicture } from '~/ui_kit/pictures/add_picture.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { PictureSearch } from '../image_picker/picture_search.tsx';
import { openAIClient, stabilityAIClient } from './ai_clients.ts';
import { openAIServer, stabilityAIServer } from './ai_servers.ts';
import { AIError, noAnswer } from './ask_server.ts';
import { type MadePicture, requestOpenAIPictures, requestStabilityAIPictures } from './request_pictures.ts';

const services = [
  {
    label: 'document.imageBlock.ai.label',
    hint: 'document.imageBlock.ai.placeholder',
    server: openAIServer,
    client: openAIClient,
    request: requestOpenAIPictures,
  },
  {
    label: 'document.imageBlock.stability_ai.label',
    hint: 'document.imageBlock.stability_ai.placeholder',
    server: stabilityAIServer,
    client: stabilityAIClient,
    request: requestStabilityAIPictures,
  },
] as const;

type PictureService = (typeof services)[number];

/** Those that the build names. */
export const pictureServices: readonly PictureService[] = services.filter(({ server }) => server);

/**
 * A picture that can't be had any more gives a message and undefined, so whoever awaits the
 * arrival must expect both outcomes.
 */
async function keep(picture: MadePicture): Promise<AddedPicture | undefined> {
  const content = await picture.load();
  if (content) return addChosenPicture(content);
  showMessage(t('document.imageBlock.unableToLoadImage'));
  return undefined;
}

interface MadePicturesPanelProps {
  service: PictureService;
  onPicked: (arrival: Promise<AddedPicture | undefined>) => void;
}

/** Shows pictures that an AI makes of a description. The one that is chosen stays on the device. */
export function MadePicturesPanel({ service, onPicked }: MadePicturesPanelProps) {
  // The client is asked for anew at each search. The ids are unique within one answer only, and
  // the labels count from one: "A van (1)".
  const find = async (prompt: string, signal: AbortSignal) => {
    try {
      const made = await service.request(await service.client(), prompt, signal);
      return made.map((picture, index) => ({
        id: String(index),
        thumb: picture.source,
        label: `${prompt} (${index + 1})`,
        take: () => onPicked(keep(picture)),
      }));
    } catch (error) {
      // An `AIError` already holds a sentence for people, such as the one about silence. Anything
      // else, an abort included, becomes `noAnswer`.
      throw error instanceof AIError ? error : noAnswer();
    }
  };
  return <PictureSearch hintText={t(service.hint)} find={find} />;
}
