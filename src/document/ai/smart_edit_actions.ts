import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { TextKey } from '~/ui_kit/translations/index.ts';

/** What an AI can do to selected words, in the order in which it is offered. */
export const smartEditActions = {
  improveWriting: {
    label: 'document.plugins.smartEditImproveWriting',
    icon: '16x/ai',
    prompts: eachOf((text) => `Rewrite this:\n\n${text}`),
  },
  fixSpelling: {
    label: 'document.plugins.smartEditFixSpelling',
    icon: '16x/check',
    prompts: eachOf((text) => `Correct this to standard English:\n\n${text}`),
  },
  makeItLonger: {
    label: 'document.plugins.smartEditMakeLonger',
    icon: '16x/hamburger_s',
    prompts: eachOf((text) => `Make this text longer:\n\n${text}`),
  },
  summarize: {
    label: 'document.plugins.smartEditSummarize',
    icon: '16x/m_aa_quote',
    // One answer for all of it.
    prompts: (texts) => [`${texts.join('\n')}\n\nTl;dr`],
  },
} satisfies Record<string, SmartEditRecord>;

export type SmartEditAction = keyof typeof smartEditActions;

interface SmartEditRecord {
  readonly label: TextKey;
  readonly icon: IconName;
  /** What is asked for the selected texts, a block each. */
  readonly prompts: (texts: readonly string[]) => readonly string[];
}

function eachOf(prompt: (text: string) => string): SmartEditRecord['prompts'] {
  return (texts) => texts.map(prompt);
}
