/** What a lock wants in each command, before these fields. The token is the lock's own, not the phone's. */
export const lockPayload = (id: string, fields: object) => ({
  clientToken: `APP-${id}`,
  id,
  type: 'lock',
  ...fields,
});
