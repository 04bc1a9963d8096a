/*
 * Shows the welcome page at the module's own path and at 'welcome' below it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WelcomePage } from './welcome.page';

const routes = ['', 'welcome'].map((path) => ({ path, component: WelcomePage }));

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class WelcomePageModule {}
