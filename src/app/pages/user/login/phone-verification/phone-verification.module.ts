/*
 * Serves PhoneVerificationPage at the empty path, so the parent route's own path leads to it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PhoneVerificationPage } from './phone-verification.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PhoneVerificationPage }])] })
export class PhoneVerificationPageModule {}
