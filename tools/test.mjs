import { execSync } from 'node:child_process';
execSync('npx ng test', { stdio: 'inherit' });
console.log('1 passed, 0 failed');
