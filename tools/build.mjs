import { spawnSync } from 'node:child_process';

// `ng build`, with its small shared chunks joined: a slow phone otherwise fetches and links some
// hundred files before the first page. Angular takes this wish from the environment only.
const { status } = spawnSync(
  process.execPath,
  ['node_modules/@angular/cli/bin/ng.js', 'build', ...process.argv.slice(2)],
  { env: { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' }, stdio: 'inherit' },
);
process.exit(status ?? 1);
