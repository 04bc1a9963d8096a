/*
 * Gives the template the installed version and the environment, and turns a short touch into the
 * way to `/engmode`. Each time that the page is shown it sets light text in the status bar and
 * asks for an update check. The dark text comes back through the visit, which the base class opens
 * on entering and ends on leaving.
 */
import { Component, inject } from '@angular/core';
import { environment } from '../../../../../environments/environment';
import { openPublicPage } from '../../../../platform/browser';
import { setStatusBarText } from '../../../../platform/status-bar';
import { EngmodeService } from '../../../../service/engmode.service';
import { LogService } from '../../../../service/log.service';
import { UpdateService } from '../../../../service/update.service';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { installedVersion } from '../shared/app-version';

/** A longer press on the logo is no tap. */
const TAP_MS = 600;

/** The app's name, version and legal lines. Installers know that its logo leads to engineering mode. */
@Component({
  selector: 'app-about',
  templateUrl: './about.component.html',
  styleUrl: './about.component.scss',
  imports: [ShareModule],
})
export class AboutComponent extends VisitedPage {
  private readonly engmode = inject(EngmodeService);
  private readonly log = inject(LogService);
  private readonly update = inject(UpdateService);
  private touchStartTime?: number;

  protected readonly installed = installedVersion();
  protected readonly settings = environment;

  override ionViewWillEnter(): void {
    // Comes first, as it ends the old visit and makes a new one. An undo added before it would
    // belong to the visit that it ends.
    super.ionViewWillEnter();
    setStatusBarText('light');
    this.visit.add(() => setStatusBarText('dark'));
    this.onCheckForUpdate();
  }

  touchStart(): void {
    this.touchStartTime = Date.now();
  }

  touchEnd(): void {
    const start = this.touchStartTime;
    // Cleared before the test, so an end without its own start opens nothing. A touch from 1000 to
    // 1599 lasts 599 ms and counts; one until 1600 does not.
    this.touchStartTime = undefined;
    if (start !== undefined && Date.now() - start < TAP_MS) this.openEngMode();
  }

  goToCopyRight(): void {
    this.navigator.navigateForward('/userCenter/copyright');
  }

  goToICP(): void {
    openPublicPage(environment.icpUrl);
  }

  private onCheckForUpdate(): void {
    this.log.log('About onCheckForUpdate');
    this.update.checkUpdate();
  }

  /** An unfinished template goes on at the step that it has reached. */
  private openEngMode(): void {
    // Read before the restore, so the route follows what was stored until then. Without a path it
    // is plain `/engmode`.
    const path = this.engmode.getTmpData()?.path;
    this.log.log('About openEngMode storeData: ', path);
    this.engmode.restoreToInstallData();
    this.navigator.navigateForward(path ? `/engmode/${path}` : '/engmode');
  }
}
