/** What a grid measures, in pixels. All rows are equally high and all columns equally wide. */
export const measures = {
  edge: 20,
  headerHeight: 50,
  rowHeight: 52,
  columnWidth: 200,
  newRowHeight: 54,
} as const;
