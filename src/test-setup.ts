import 'zone.js';
import 'fake-indexeddb/auto';
