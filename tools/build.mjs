import { spawnSync } from 'node:child_process';
import { rmSync } from 'node:fs';

// `ng build`, with its small shared chunks joined: a slow phone otherwise fetches and links some
// hundred files before the first page. Angular takes this wish from the environment only.
const { status } = spawnSync(
  process.execPath,
  ['node_modules/@angular/cli/bin/ng.js', 'build', ...process.argv.slice(2)],
  { env: { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' }, stdio: 'inherit' },
);
// `cap sync` would pack what an earlier build has left, perhaps with the simulator as its cloud.
if (status !== 0) rmSync('dist/production', { recursive: true, force: true });
process.exit(status ?? 1);
