import type { Routes } from '../routes.ts';

export const memberRoutes: Routes = {
  'GET member-management/get-home-service': ({ account }) => [
    {
      homeId: 'demo',
      homeName: 'Demo home',
      homeAddress: '',
      isOwner: true,
      homeOwner: account.userName,
      default: true,
    },
  ],
};
