/** One channel for each part of the editor, so that its lines can be told apart. */
type EditorLogChannel = 'editor' | 'input' | 'keyboard' | 'selection' | 'scroll';

export const editorLogLevels = { fine: 500, info: 800, off: 2000 } as const;

type EditorLogRecord = {
  readonly channel: EditorLogChannel;
  readonly level: number;
  readonly text: string;
};

/** A text that is costly to make is given as a function: it is called only for a line that is kept. */
type LogText = string | (() => string);

/** The editor's log. It has no output of its own: whoever wants the lines sets `output`. */
class EditorLogger {
  threshold: number = editorLogLevels.info;
  output: ((record: EditorLogRecord) => void) | null = null;

  debug(channel: EditorLogChannel, text: LogText): void {
    this.#record(channel, editorLogLevels.fine, text);
  }

  info(channel: EditorLogChannel, text: LogText): void {
    this.#record(channel, editorLogLevels.info, text);
  }

  #record(channel: EditorLogChannel, level: number, text: LogText): void {
    if (level < this.threshold || !this.output) return;
    this.output({ channel, level, text: typeof text === 'string' ? text : text() });
  }
}

export const EditorLog = new EditorLogger();
