/*
 * Shows the registration page at the empty path of this route module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RegisterPage } from './register.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RegisterPage }])] })
export class RegisterPageModule {}
