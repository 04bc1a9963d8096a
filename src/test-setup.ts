import 'zone.js';
import 'fake-indexeddb/auto';
import { fileNames, deleteFile } from './app/platform/files';
import { simulatedPhone } from './app/platform/simulated/phone';

// Newer versions of Node.js have stores of their own, which hide the simulated browser's.
const { jsdom } = globalThis as unknown as { jsdom: { window: typeof globalThis } };
for (const name of ['localStorage', 'sessionStorage', 'Storage'] as const) {
  Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true });
}

vi.setConfig({
  // A busy machine needs more than the second and the five that Vitest grants.
  testTimeout: 30_000,
  hookTimeout: 30_000,
  // All but `setImmediate`, by which the simulated database works: it would never wake again.
  fakeTimers: {
    toFake: [
      'setTimeout',
      'clearTimeout',
      'setInterval',
      'clearInterval',
      'Date',
      'performance',
      'requestAnimationFrame',
      'cancelAnimationFrame',
    ],
  },
});
const { waitFor } = vi;
vi.waitFor = (work, options = 20_000) => waitFor(work, options);

// Files share one simulated phone: each leaves it as it found it.
const found = structuredClone(simulatedPhone().state);
afterAll(async () => {
  // A page may still be loading a part of the simulated phone, which fails once the file has ended.
  await vi.dynamicImportSettled();
  Object.assign(simulatedPhone().state, structuredClone(found));
  sessionStorage.clear();
  await Promise.all((await fileNames()).map(deleteFile));
});

// The simulated document has no layers.
HTMLDialogElement.prototype.showModal = function () {
  this.open = true;
};
HTMLDialogElement.prototype.close = function () {
  this.open = false;
};

// Every test begins in a plain browser with an empty store.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  localStorage.clear();
  simulatedPhone().kind = 'web';
  simulatedPhone().done.length = 0;
});
