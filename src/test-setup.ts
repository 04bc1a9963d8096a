import 'zone.js';
import 'fake-indexeddb/auto';
import { simulatedPhone } from './app/platform/simulated/phone';

// A busy machine needs more than the second and the five that Vitest grants.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 30_000 });
const { waitFor } = vi;
vi.waitFor = (work, options = 20_000) => waitFor(work, options);

// Files share one simulated phone: each leaves it as it found it.
const found = structuredClone(simulatedPhone().state);
afterAll(() => void Object.assign(simulatedPhone().state, structuredClone(found)));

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
