import { ensurePackages, run, runTool } from './project.mjs';

// With --write it first writes anew what follows from other files: the format, the messages' code, the icons' shapes.
const write = process.argv.includes('--write') ? ['--write'] : [];

ensurePackages();
if (write.length > 0) run('node', ['scripts/proto.mjs']);
runTool('biome', ['check', '--error-on-warnings', ...write, '.']);
runTool('tsc', []);
run('node', ['scripts/check_arrows.mjs']);
run('node', ['scripts/check_guides.mjs']);
run('node', ['scripts/check_icons.mjs', ...write]);
run('node', ['scripts/check_texts.mjs']);
run('node', ['scripts/proto.mjs', '--check']);
