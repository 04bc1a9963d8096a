/*
 * Serves ForgetPasswordPage at the empty path, directly under the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ForgetPasswordPage } from './forget-password.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ForgetPasswordPage }])] })
export class ForgetPasswordPageModule {}
