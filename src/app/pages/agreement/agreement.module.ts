/*
 * Routes the legal texts as an Angular module: the empty path and `user_terms` both lead to the
 * user terms. The pages are imported statically, so they load along with it.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { PrivacyPolicyComponent } from './privacy-policy/privacy-policy.component';
import { UserTermsComponent } from './user-terms/user-terms.component';

const routes: Routes = [
  { path: '', component: UserTermsComponent },
  { path: 'user_terms', component: UserTermsComponent },
  { path: 'privacy_policy', component: PrivacyPolicyComponent },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class AgreementPageModule {}
