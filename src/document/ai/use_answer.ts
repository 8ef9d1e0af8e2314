import { useEffect, useRef, useState } from 'react';
import { openAIClient } from './ai_clients.ts';
import { openAIModel } from './ai_servers.ts';
import { AIError, noAnswer } from './ask_server.ts';
import { streamCompletion } from './stream_completion.ts';

interface ShownAnswer {
  readonly text: string;
  readonly isComing: boolean;
  /** Why it ended early, in a sentence. */
  readonly failure: string;
}

interface Answer extends ShownAnswer {
  /** Ends an earlier request. `receive` gets all that has come, right before the screen shows that it's over. */
  readonly ask: (prompts: readonly string[], receive?: (text: string) => void) => Promise<void>;
  /** What has come so far is the answer. */
  readonly stop: () => void;
}

/** An answer of the AI as it grows on the screen. Several prompts are asked one after the other, for a line each. */
export function useAnswer(): Answer {
  const [shown, show] = useState<ShownAnswer>({ text: '', isComing: false, failure: '' });
  const current = useRef<AbortController>(undefined);
  useEffect(
    () => () => {
      current.current?.abort();
      current.current = undefined;
    },
    [],
  );

  const ask: Answer['ask'] = async (prompts, receive) => {
    current.current?.abort();
    const control = new AbortController();
    current.current = control;
    let text = '';
    let failure = '';
    show({ text, isComing: true, failure });
    try {
      const client = await openAIClient();
      for (const [index, prompt] of prompts.entries()) {
        if (index > 0) text += '\n';
        const options = { model: openAIModel, signal: control.signal };
        for await (const piece of streamCompletion(client, prompt, options)) {
          text += piece;
          if (current.current === control) show({ text, isComing: true, failure });
        }
      }
    } catch (error) {
      if (!control.signal.aborted) failure = (error instanceof AIError ? error : noAnswer()).message;
    }
    if (current.current !== control) return;
    if (text) receive?.(text);
    show({ text, isComing: false, failure });
  };
  return { ...shown, ask, stop: () => current.current?.abort() };
}
