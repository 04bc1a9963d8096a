/** A measured value as it is shown: sensors tell 21.299999, too. */
export const toTenth = (value: number): number => Math.round(value * 10) / 10;
