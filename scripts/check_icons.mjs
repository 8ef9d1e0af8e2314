/**
 * Keeps the icon catalogue whole: names the icons that screens use and src/ui_kit/icons/icon_table.json lacks.
 *   node scripts/check_icons.mjs --write   draws the shapes anew after a change of the table
 * A drawing is the name of a file in lucide-static, or "own:" and the name of one in assets/icons.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { root } from './project.mjs';
import { sourceFiles } from './source_files.mjs';

const icons = join(root, 'src/ui_kit/icons');
const table = JSON.parse(readFileSync(join(icons, 'icon_table.json'), 'utf8'));
const problems = [];

function shapeOf(drawing) {
  const file = drawing.startsWith('own:')
    ? join(root, 'assets/icons', `${drawing.slice(4)}.svg`)
    : join(root, 'node_modules/lucide-static/icons', `${drawing}.svg`);
  if (!existsSync(file)) {
    problems.push(`The drawing ${relative(root, file)} doesn't exist.`);
    return '';
  }
  const [, shape] = /<svg[^>]*>(.*)<\/svg>/s.exec(readFileSync(file, 'utf8'));
  return shape.replace(/\s+/g, ' ').replaceAll('> <', '><').replaceAll(' />', '/>').trim();
}

/** What the first screens draw. The others are loaded a moment later. */
const firstIcons = [
  ...['16x/board', '16x/date', '16x/document', '16x/grid', '16x/m_app_bar_back', '16x/m_app_bar_close'],
  ...['16x/add', '16x/three-dots', '24x/add', '24x/drop_menu_hide', '24x/m_delete', '24x/m_setting'],
  ...['32x/m_favorite_selected', '32x/m_favorite_unselected', '32x/m_home_selected', '32x/m_home_unselected'],
  ...['32x/m_notification_selected', '32x/m_notification_unselected', '40x/nuvex_logo'],
];
const firstDrawings = new Set(firstIcons.map((name) => table[name]));

for (const [file, isFirst] of Object.entries({ 'first_shapes.json': true, 'further_shapes.json': false })) {
  const drawings = [...new Set(Object.values(table))]
    .sort()
    .filter((name) => firstDrawings.has(name) === isFirst);
  const shapes = `${JSON.stringify(Object.fromEntries(drawings.map((name) => [name, shapeOf(name)])), null, 2)}\n`;
  const path = join(icons, file);
  if (process.argv.includes('--write')) writeFileSync(path, shapes);
  else if (readFileSync(path, 'utf8') !== shapes) {
    problems.push(`${file} is older than the table. Run: npm run check -- --write`);
  }
}

const used = new Set();
for (const file of sourceFiles()) {
  for (const [, name] of readFileSync(file, 'utf8').matchAll(
    /['"`]((?:(?:16|24|32|40)x|grid|login)\/[\w-]+)['"`]/g,
  )) {
    used.add(name);
    if (!Object.hasOwn(table, name))
      problems.push(`${relative(root, file)} uses the icon ${name}, which the table lacks.`);
  }
}

const idle = Object.keys(table).filter((name) => !used.has(name));
if (process.argv.includes('--unused')) console.log(`Not used yet:\n  ${idle.join('\n  ')}`);
if (problems.length > 0) {
  console.error(problems.join('\n'));
  process.exit(1);
}
