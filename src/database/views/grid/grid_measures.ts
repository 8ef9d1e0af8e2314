/** What a grid measures, in pixels. All columns are equally wide, and rows equally high unless their tags need more. */
export const measures = {
  edge: 20,
  headerHeight: 50,
  rowHeight: 52,
  columnWidth: 200,
  newRowHeight: 54,
} as const;
