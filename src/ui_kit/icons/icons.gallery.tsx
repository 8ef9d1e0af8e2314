/*
 * Shows the icons of the table in one sample for each size folder, found by the beginning of their
 * names.
 */
import { Sample } from '../gallery/sample.tsx';
import table from './icon_table.json';
import { type IconName, SvgIcon } from './svg_icon.tsx';

const names = Object.keys(table) as IconName[];

export default function Icons() {
  // Icons for 16 pixels are drawn at 20 here, the others at their own size; those in 40x keep
  // their colours.
  return ['16x', '24x', '32x', '40x'].map((folder) => (
    <Sample key={folder} name={folder}>
      {names
        .filter((name) => name.startsWith(folder))
        .map((name) => (
          <span key={name} title={name}>
            <SvgIcon icon={name} size={folder === '16x' ? 20 : undefined} keepColors={folder === '40x'} />
          </span>
        ))}
    </Sample>
  ));
}
