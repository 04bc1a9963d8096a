import type { Routes } from '@angular/router';
import { mapToCanActivate } from '@angular/router';
import { AuthGuard } from './_guards/auth.guard';
import { GuestGuard } from './_guards/guest.guard';

const signedIn = mapToCanActivate([AuthGuard]);
const signedOut = mapToCanActivate([GuestGuard]);

/** The first segment of every page's path. Each area is loaded when it is first opened. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'welcome' },
  {
    path: 'login',
    canActivate: signedOut,
    loadChildren: () => import('./pages/user/login/login.module').then((m) => m.LoginPageModule),
  },
  {
    path: 'register',
    loadChildren: () =>
      import('./pages/user/register/register.module').then((m) => m.RegisterPageModule),
  },
  {
    path: 'forget-password',
    loadChildren: () =>
      import('./pages/user/login/forget-password/forget-password.module').then(
        (m) => m.ForgetPasswordPageModule,
      ),
  },
  {
    path: 'phone-verification',
    loadChildren: () =>
      import('./pages/user/login/phone-verification/phone-verification.module').then(
        (m) => m.PhoneVerificationPageModule,
      ),
  },
  {
    path: 'myHome',
    canActivate: signedIn,
    loadChildren: () => import('./pages/home/home.module').then((m) => m.HomePageModule),
  },
  {
    path: 'manage',
    canActivate: signedIn,
    loadChildren: () => import('./pages/manage/manage.module').then((m) => m.ManagePageModule),
  },
  {
    path: 'userCenter',
    canActivate: signedIn,
    loadChildren: () => import('./pages/user/center/center.module').then((m) => m.CenterPageModule),
  },
  {
    path: 'device',
    canActivate: signedIn,
    loadChildren: () => import('./pages/device/device.module').then((m) => m.DevicePageModule),
  },
  {
    path: 'welcome',
    canActivate: signedIn,
    loadChildren: () => import('./pages/welcome/welcome.module').then((m) => m.WelcomePageModule),
  },
  {
    path: 'engmode',
    canActivate: signedIn,
    loadChildren: () => import('./pages/engmode/engmode.module').then((m) => m.EngmodePageModule),
  },
  {
    path: 'scene',
    canActivate: signedIn,
    loadChildren: () => import('./pages/scene/scene.module').then((m) => m.ScenePageModule),
  },
  {
    path: 'agreement',
    loadChildren: () =>
      import('./pages/agreement/agreement.module').then((m) => m.AgreementPageModule),
  },
  {
    path: 'security',
    canActivate: signedIn,
    loadChildren: () =>
      import('./pages/security/security.module').then((m) => m.SecurityPageModule),
  },
  ...(SIMULATED_PHONE
    ? [
        {
          path: 'gallery',
          loadChildren: () =>
            import('./pages/gallery/gallery.module').then((m) => m.GalleryPageModule),
        },
        {
          path: 'playground',
          loadChildren: () =>
            import('./pages/playground/playground.module').then((m) => m.PlaygroundPageModule),
        },
      ]
    : []),
];
