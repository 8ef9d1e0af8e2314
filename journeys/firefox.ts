import { type Browser, firefox, type LaunchOptions } from 'playwright-core';
import { findFirefox } from '../scripts/firefox.mjs';

interface Message {
  readonly id: number;
  readonly method: string;
}
/** The part in use here of how Playwright speaks to Firefox over WebDriver BiDi. */
interface Transport {
  send: (message: Message) => void;
  onmessage: (answer: object) => void;
}
interface BidiFirefox {
  connectToTransport: (transport: Transport, options: object) => Promise<unknown>;
}

const { _bidiFirefox: bidi } = (
  firefox as unknown as { _connection: { toImpl: (type: unknown) => { _bidiFirefox: BidiFirefox } } }
)._connection.toImpl(firefox);

/** Playwright gives up where Firefox doesn't know this command, and nothing here needs it. */
const unknownToFirefox = 'emulation.setMediaFeaturesOverride';

const { connectToTransport } = bidi;
bidi.connectToTransport = function (this: BidiFirefox, transport, options) {
  const send = transport.send.bind(transport);
  transport.send = (message) => {
    if (message.method !== unknownToFirefox) return send(message);
    setTimeout(() => transport.onmessage({ type: 'success', id: message.id, result: {} }));
  };
  return connectToTransport.call(this, transport, options);
};

/** Starts the system's Firefox. Each of its contexts has never seen the app. It knows no fingers, only clicks. */
export const openFirefox = (settings: LaunchOptions['firefoxUserPrefs'] = {}): Promise<Browser> =>
  firefox.launch({ channel: 'moz-firefox', executablePath: findFirefox(), firefoxUserPrefs: settings });
