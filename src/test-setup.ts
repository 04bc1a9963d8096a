import 'zone.js';
import 'fake-indexeddb/auto';
import { simulatedPhone } from './app/platform/simulated/phone';

// Every test begins in a plain browser with an empty store.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  localStorage.clear();
  simulatedPhone().kind = 'web';
  simulatedPhone().done.length = 0;
});
