/** Why the selection last changed. */
export type SelectionUpdateReason = 'uiEvent' | 'transaction' | 'selectAll' | 'searchHighlight';

/** A selection of text, or of whole blocks. */
export type SelectionType = 'inline' | 'block';

/** A transaction is reported twice: before it changes the document, and after. */
export type TransactionTime = 'before' | 'after';

/** How far the caret moves, and where to. */
export type SelectionMoveRange = 'character' | 'word' | 'line';
export type SelectionMoveDirection = 'forward' | 'backward';

/** What a tap on a place selects. */
export type SelectionRange = 'character' | 'word';

/** How a block's part of the selection is drawn. */
export type BlockSelectionType = 'block' | 'cursor' | 'selection';
export type CursorStyle = 'verticalLine' | 'cover';

/** What the finger holds. */
export type HandleType = 'none' | 'left' | 'right' | 'collapsed';
export type MobileSelectionDragMode = 'none' | 'leftSelectionHandle' | 'rightSelectionHandle' | 'cursor';

/** The formats that typed markers bring: two of a kind on each side, or one. */
export type DoubleCharacterFormatStyle = 'bold' | 'strikethrough';
export type FormatStyleByWrappingWithSingleChar = 'code' | 'italic' | 'strikethrough';

export type TableDirection = 'row' | 'col';
