import { type Browser, firefox, type LaunchOptions, type Page } from 'playwright-core';
import { findFirefox } from '../scripts/firefox.mjs';
import { Finger } from './finger.ts';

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

/** Playwright's connection to one page of Firefox. */
interface PageSession {
  readonly sessionId: string;
  send: (method: string, parameters: object) => Promise<unknown>;
}

const { toImpl } = (
  firefox as unknown as {
    _connection: {
      toImpl(type: typeof firefox): { readonly _bidiFirefox: BidiFirefox };
      toImpl(page: Page): { readonly delegate: { readonly _session: PageSession } };
    };
  }
)._connection;
const { _bidiFirefox: bidi } = toImpl(firefox);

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

/** Starts the system's Firefox. Each of its contexts has never seen the app. */
export const openFirefox = (settings: LaunchOptions['firefoxUserPrefs'] = {}): Promise<Browser> =>
  firefox.launch({
    channel: 'moz-firefox',
    executablePath: findFirefox(),
    firefoxUserPrefs: { 'dom.w3c_touch_events.enabled': 1, ...settings },
  });

/** Playwright itself knows no fingers there, only clicks. */
export function fingerInFirefox(page: Page): Finger {
  const { _session: session } = toImpl(page).delegate;
  return new Finger(page, (type, at) => {
    const move = at && { type: 'pointerMove', x: Math.round(at.x), y: Math.round(at.y) };
    const actions = {
      touchStart: [move, { type: 'pointerDown', button: 0 }],
      touchMove: [move],
      touchEnd: [{ type: 'pointerUp', button: 0 }],
    }[type];
    return session.send('input.performActions', {
      context: session.sessionId,
      actions: [{ type: 'pointer', id: 'finger', parameters: { pointerType: 'touch' }, actions }],
    });
  });
}
