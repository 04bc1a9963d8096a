/** True in development and testing builds: phone facilities are simulated in the browser. */
declare const SIMULATED_PHONE: boolean;
/** Host and port of the simulator, in a build that tries the app out on a phone; else empty, or missing. */
declare const SIMULATOR: string | undefined;
