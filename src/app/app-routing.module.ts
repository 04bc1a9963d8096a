/*
 * Maps the first segment of an address to a page or to an area's own route list. Areas for
 * signed-in users pass through `AuthGuard`, login through `GuestGuard`; register, forget-password,
 * phone-verification, agreement and the two simulated-phone areas have no guard. The empty address
 * goes to `welcome`, and without an access token the guard there leads on to login.
 */
import type { Routes } from '@angular/router';
import { mapToCanActivate } from '@angular/router';
import { AuthGuard } from './_guards/auth.guard';
import { GuestGuard } from './_guards/guest.guard';
import { WelcomePage } from './pages/welcome/welcome.page';

/**
 * A refusal only cancels the navigation. The way to `/login` is a second navigation, which
 * `AuthGuard` starts itself in a later task.
 */
const signedIn = mapToCanActivate([AuthGuard]);
/**
 * `GuestGuard` refuses without opening anything else, so a signed-in user who asks for `login`
 * stays on the present page.
 */
const signedOut = mapToCanActivate([GuestGuard]);

/** The first segment of every page's path. Each area is loaded when it is first opened. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'welcome' },
  {
    path: 'login',
    canActivate: signedOut,
    loadComponent: () => import('./pages/user/login/login.page').then((m) => m.LoginPage),
  },
  {
    path: 'register',
    loadComponent: () => import('./pages/user/register/register.page').then((m) => m.RegisterPage),
  },
  {
    path: 'forget-password',
    loadComponent: () =>
      import('./pages/user/login/forget-password/forget-password.page').then(
        (m) => m.ForgetPasswordPage,
      ),
  },
  {
    path: 'phone-verification',
    loadComponent: () =>
      import('./pages/user/login/phone-verification/phone-verification.page').then(
        (m) => m.PhoneVerificationPage,
      ),
  },
  {
    path: 'myHome',
    canActivate: signedIn,
    data: { preload: 'first' },
    // With no `then` here, the router takes the module's default export, so `home.routes` must
    // export its routes that way. `AuthGuard` compares the whole path: `myHome` without a home
    // leads to `myHome/init`, which no longer equals `myHome` and so starts no further change.
    loadChildren: () => import('./pages/home/home.routes'),
  },
  {
    path: 'manage',
    canActivate: signedIn,
    loadChildren: () => import('./pages/manage/manage.routes'),
  },
  {
    path: 'userCenter',
    canActivate: signedIn,
    loadChildren: () => import('./pages/user/center/center.routes'),
  },
  {
    path: 'device',
    canActivate: signedIn,
    loadChildren: () => import('./pages/device/device.routes'),
  },
  {
    path: 'welcome',
    canActivate: signedIn,
    // Nearly every start leads through it: fetched apart, it would come a tenth of a second later.
    component: WelcomePage,
  },
  {
    path: 'engmode',
    canActivate: signedIn,
    loadChildren: () => import('./pages/engmode/engmode.routes'),
  },
  {
    path: 'scene',
    canActivate: signedIn,
    loadChildren: () => import('./pages/scene/scene.routes'),
  },
  { path: 'agreement', loadChildren: () => import('./pages/agreement/agreement.routes') },
  {
    path: 'security',
    canActivate: signedIn,
    loadChildren: () => import('./pages/security/security.routes'),
  },
  ...(SIMULATED_PHONE
    ? [
        {
          path: 'gallery',
          data: { preload: 'never' },
          loadChildren: () => import('./pages/gallery/gallery.routes'),
        },
        {
          path: 'playground',
          data: { preload: 'never' },
          loadChildren: () => import('./pages/playground/playground.routes'),
        },
      ]
    : []),
];
