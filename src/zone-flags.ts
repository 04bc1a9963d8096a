// Read by zone.js as it loads. Wrapping the browser's thousand `on…` properties would take a slow phone
// 30 ms of each start. Events are heard with `addEventListener`; the linter holds this.
Object.assign(globalThis, { __Zone_disable_on_property: true });
