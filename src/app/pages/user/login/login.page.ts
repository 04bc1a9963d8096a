import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';

@Component({
  selector: 'app-login',
  template: `<ion-content
    ><h1>{{ 'login.welcome' | translate }}</h1></ion-content
  >`,
  imports: [ShareModule],
})
export class LoginPage {}
