import { ensurePackages, run, runTool } from './project.mjs';

ensurePackages();
runTool('biome', ['check', '--error-on-warnings', '.']);
runTool('tsc', []);
run('node', ['scripts/check_arrows.mjs']);
run('node', ['scripts/check_guides.mjs']);
run('node', ['scripts/check_icons.mjs']);
run('node', ['scripts/check_texts.mjs']);
run('node', ['scripts/proto.mjs', '--check']);
