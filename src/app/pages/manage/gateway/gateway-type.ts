/** The type that a page of the set-up was told; without one it is the hub. */
export const gatewayType = (told: string): string =>
  told && told !== 'undefined' ? told : 'Gateway_COO';
