/*
 * Draws the dialogs and the keyboard that lie over the pages, and starts the listeners that serve
 * the whole app. The constructor subscribes to the bus and to the messages before `ngOnInit` looks
 * at what happened earlier, so readiness is noticed whether it came before or after. Both ways end
 * in `onAppReady`, which repeats the version check but sets up analysis and notifications once.
 * Messages of other parts of the app are sorted by source and action in `onMessage`.
 */
import { ChangeDetectionStrategy, Component, type OnInit, inject, input } from '@angular/core';
import { SecureKeyboardComponent } from '../components/secure-keyboard/secure-keyboard.component';
import { AlarmDialogComponent } from './alarm-dialog/alarm-dialog.component';
import { AnalysisService } from '../service/analysis.service';
import { EventBusService } from '../service/event/event-bus.service';
import { type AppMessage, MessageService } from '../service/helper/message.service';
import { HomeChoiceService } from '../service/home-choice.service';
import { HOME } from '../service/navigator/address';
import { NavigatorService } from '../service/navigator/navigator.service';
import { UserService } from '../service/user.service';
import { LockPlatformLogin } from '../service/user/lock-platform-login';
import { PushRegistration } from '../service/user/push-registration';
import { HomeAlarm } from '../service/security/home-alarm';
import { AlarmRule } from './alarm-rule';
import { LockGateComponent } from './lock-gate/lock-gate.component';
import { PushMessages } from './push-messages';
import { StartUpChecks } from './start-up/start-up-checks';
import { StartUpDialogsComponent } from './start-up/start-up-dialogs.component';

/** What lies over every page, and who listens for the whole app. Loaded once the first page is up. */
@Component({
  selector: 'app-root-listeners',
  template: `
    <alarm-dialog />
    <app-secure-keyboard />
    <app-start-up-dialogs />
    <app-lock-gate />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AlarmDialogComponent,
    LockGateComponent,
    SecureKeyboardComponent,
    StartUpDialogsComponent,
  ],
})
export class RootListenersComponent implements OnInit {
  /** The app became ready before this was loaded. */
  readonly isAppReady = input(false);

  private readonly alarm = inject(HomeAlarm);
  private readonly analysis = inject(AnalysisService);
  private readonly choice = inject(HomeChoiceService);
  private readonly checks = inject(StartUpChecks);
  private readonly navigator = inject(NavigatorService);
  private readonly push = inject(PushMessages);
  private readonly user = inject(UserService);
  /**
   * Guards the part of `onAppReady` that must run once, however often homes load.
   */
  private isAppInited = false;

  constructor() {
    const bus = inject(EventBusService);
    bus.subscribe('app_ready', () => this.onAppReady());
    bus.subscribe('app_version_check', (answer) => this.checks.onVersion(answer));
    inject(MessageService)
      .getMessage()
      .subscribe((message) => this.onMessage(message));
    // Creating it is enough: nothing here calls it.
    inject(AlarmRule);
    this.push.listenToLocks();
    inject(PushRegistration).listen();
    inject(LockPlatformLogin).listen();
  }

  ngOnInit(): void {
    // An input has no value from outside in the constructor yet, so this can't be asked earlier.
    if (this.isAppReady()) this.onAppReady();
    // After a quick start the home page has asked before anybody listened.
    if (this.navigator.getCurrentUrl().startsWith(HOME)) this.checks.checkFirmware();
  }

  /** Comes each time a home has loaded, and when the login page is shown. */
  private onAppReady(): void {
    // Stands before the guard, so the version is checked again with each loaded home.
    this.checks.checkVersion();
    if (this.isAppInited) return;
    this.isAppInited = true;
    this.analysis.preInit();
    this.analysis.init();
    // Registers for notices, so it has to stay behind the guard.
    this.push.init();
  }

  private onMessage({ source, action }: AppMessage): void {
    // Must come before the return below, as its source is `home` and not `app`.
    if (source === 'home' && action === 'check_ota') this.checks.checkFirmware();
    if (source !== 'app') return;
    switch (action) {
      case 'update_security':
      case 'update_security_range':
        // Only a change of security reaches the widget; `things_update` leads to the reminder
        // alone.
        this.user.androidWidgetTrigger();
        this.alarm.remind();
        break;
      case 'things_update':
        this.alarm.remind();
        break;
      case 'change_home':
      case 'home_error':
      case 'things_error':
        // The welcome page hears these itself.
        if (!this.navigator.getCurrentUrl().startsWith('/welcome')) {
          // The three cases above share this: a changed home, or one that failed to load, has the
          // choice of home renewed.
          this.choice.renew();
        }
    }
  }
}
