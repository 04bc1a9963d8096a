/** True in development and testing builds: phone facilities are simulated in the browser. */
declare const SIMULATED_PHONE: boolean;
