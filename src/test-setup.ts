import 'fake-indexeddb/auto';
import { deleteFile, fileNames, keyNames } from './app/platform/files';
import { simulatedPhone } from './app/platform/simulated/phone';

// Newer versions of Node.js have stores of their own, which hide the simulated browser's.
const { jsdom } = globalThis as unknown as { jsdom: { window: typeof globalThis } };
for (const name of ['localStorage', 'sessionStorage', 'Storage'] as const) {
  Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true });
}

// What is begun while a clock stands still never ends, and keeps all waiting that comes after it in the same
// database. So each test has one of its own; only the phone's files stay together.
let database = crypto.randomUUID();
indexedDB.open = (name, version) =>
  IDBFactory.prototype.open.call(indexedDB, name === 'corvant' ? database : name, version);

// The simulated browser has one clock for all frames. Started while a test's time stands still, it would never give
// anybody a frame again.
const requestFrame = (draw: FrameRequestCallback) => setTimeout(() => draw(performance.now()), 16);
const cancelFrame = (frame: number) => clearTimeout(frame);
Object.assign(globalThis, {
  requestAnimationFrame: requestFrame,
  cancelAnimationFrame: cancelFrame,
});

// A busy machine needs more than the second and the five that Vitest grants.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 30_000 });
const { waitFor } = vi;
vi.waitFor = (work, options = 20_000) => waitFor(work, options);

// What an earlier test began may still load a part of the app, and then look at something every second. With that,
// not all timers ever end.
const ALL_MS = 600_000;
vi.runAllTimers = () => vi.advanceTimersByTime(ALL_MS);
vi.runAllTimersAsync = () => vi.advanceTimersByTimeAsync(ALL_MS);

// Files share one simulated phone: each leaves it as it found it.
const found = structuredClone(simulatedPhone().state);
afterAll(async () => {
  // A page may still be loading a part of the simulated phone. Later that would fail, or ask the phone in the next
  // file's first test.
  await vi.dynamicImportSettled();
  simulatedPhone().done.length = 0;
  Object.assign(simulatedPhone().state, structuredClone(found));
  sessionStorage.clear();
  await Promise.all([...(await fileNames()), ...(await keyNames())].map(deleteFile));
});

// The simulated document has no layers.
HTMLDialogElement.prototype.showModal = function () {
  this.open = true;
};
HTMLDialogElement.prototype.close = function () {
  this.open = false;
};

// An alert of an earlier test may only have come after its end, and would take the phone's back button.
beforeEach(() => document.querySelectorAll('ion-alert').forEach((alert) => alert.remove()));

// Every test begins in a plain browser with an empty store.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  localStorage.clear();
  database = crypto.randomUUID();
  simulatedPhone().kind = 'web';
  simulatedPhone().done.length = 0;
});
