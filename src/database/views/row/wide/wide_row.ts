export { RowIcon } from './row_icon.tsx';
export { RowPropertyList } from './row_property_list.tsx';
export { default as looks } from './wide_row.module.css';
