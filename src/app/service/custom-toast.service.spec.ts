/*
 * Checks what CustomToastService hands on, without drawing anything. Notices are caught at
 * `showToast`, where the methods for the different kinds of notice end. Alerts are caught at a
 * fake AlertController, whose `create` receives the finished texts and buttons. Since an alert is
 * built asynchronously, its tests wait for that call before they look.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { EventBusService } from './event/event-bus.service';
import { CustomToastService, type ToastOptions } from './custom-toast.service';

/**
 * The methods call `showToast` on the same instance, so the spy sees the options they have put
 * together. The result is undefined if none was shown.
 */
const shown = (show: (toast: CustomToastService) => void): ToastOptions | undefined => {
  const toast = TestBed.inject(CustomToastService);
  const showToast = vi.spyOn(toast, 'showToast');
  show(toast);
  return showToast.mock.lastCall?.[0];
};

describe('a notice', () => {
  // A text found in the tables wins over the message given. For 9999 there is none: the cloud's
  // message is shown, or without one the general text with the code appended. An empty message
  // counts as given and stays empty.
  it.each<[string, (toast: CustomToastService) => void, ToastOptions]>([
    [
      'says what an error code means',
      (toast) => toast.showErrorToast(2007),
      { message: 'Fail to add device', type: 'fail', duration: 3000 },
    ],
    [
      'prefers its own text to the message of the cloud',
      (toast) => toast.showErrorToast('2009', 'Bad thing'),
      { message: 'Fail to edit' },
    ],
    [
      'shows the message of the cloud for a code without text',
      (toast) => toast.showErrorToast(9999, 'Bad thing'),
      { message: 'Bad thing' },
    ],
    [
      'shows the code when nobody can say more',
      (toast) => toast.showAlertErrorToast(9999),
      { message: 'Operation failed, error code 9999', type: 'alert' },
    ],
    ['may be without text', (toast) => toast.showErrorToast('nothing', ''), { message: '' }],
    [
      'finds texts in a nested table',
      (toast) => toast.showModuleErrorToast('gateway.sps_bind_tip', 'start'),
      { message: 'Start config network', type: 'fail' },
    ],
    [
      'waits under a general text when there is no better one',
      (toast) => toast.showWaitMessageToast('nothing'),
      { message: 'Loading', type: 'wait', toastNoEvent: false },
    ],
    [
      'is only text when asked',
      (toast) => toast.showMessageToast('device_offline'),
      { message: 'Device Offline', noType: true },
    ],
  ])('%s', (_, show, expected) => {
    // Compares only the properties that a row names, so a row may leave out the type or duration.
    expect(shown(show)).toMatchObject(expected);
  });
});

describe('an alert', () => {
  interface Alert {
    header?: string;
    message?: string;
    mode: string;
    backdropDismiss?: boolean;
    buttons: { text: string; handler: () => unknown }[];
  }

  const dismiss = vi.fn();
  // The fake must be provided before the first inject, as TestBed takes no more providers after
  // that. `create` is called only after a dynamic import, hence the wait.
  const presented = async (show: (toast: CustomToastService) => void): Promise<Alert> => {
    const create = vi.fn().mockResolvedValue({ present: () => Promise.resolve(), dismiss });
    TestBed.configureTestingModule({
      providers: [{ provide: AlertController, useValue: { create } }],
    });
    show(TestBed.inject(CustomToastService));
    await vi.waitFor(() => expect(create).toHaveBeenCalled());
    return create.mock.lastCall?.[0] as Alert;
  };

  it('puts the safe choice first, and closes whatever the choice answers', async () => {
    const handler = vi.fn(() => false);
    const alert = await presented((toast) =>
      toast.showAlertDialog(
        'alert.ota_tip',
        'manage.update_tip',
        { text: 'confirm', handler },
        { text: 'cancel' },
        false,
      ),
    );
    expect(alert).toMatchObject({ header: 'Upgrade Tip', mode: 'ios', backdropDismiss: false });
    // Two texts joined: `showAlertDialog` appends "manage.update_ble" to this one key. The "s"
    // flag lets the dot match line breaks too.
    expect(alert.message).toMatch(/^When device is updating.*separately\.$/s);
    expect(alert.buttons.map((button) => button.text)).toEqual(['Cancel', 'OK']);
    // The handler answers false, which would keep the toolkit's alert open; the wrapper has to
    // swallow that. Index 1 is the positive button, as the negative one stands first.
    expect(alert.buttons[1].handler()).toBeUndefined();
    expect(handler).toHaveBeenCalled();
  });

  it('is no question to the next user', async () => {
    await presented((toast) => toast.showAlertDialog('center.delete_account'));
    // Signing out is repeated until it works: the service knows the alert only once `create` has
    // resolved, and before that `hideAlert` has nothing to dismiss.
    await vi.waitFor(() => {
      TestBed.inject(EventBusService).publish('signed_out');
      expect(dismiss).toHaveBeenCalled();
    });
  });

  it.each<[string, (toast: CustomToastService) => void, string[]]>([
    [
      'tells why a gateway does not answer',
      (toast) => toast.showGwOfflineMessage(),
      [
        'Fail to add device',
        'Please confirm that the gateway is online or in the same LAN as the gateway',
        'OK',
      ],
    ],
    [
      'has a button that closes it, whatever its table holds',
      (toast) => toast.showAlertMessage('2007', undefined, undefined, 'errors'),
      ['Fail to add device', '', 'Close'],
    ],
  ])('%s', async (_, show, expected) => {
    const alert = await presented(show);
    // An alert without a message leaves it undefined, which the rows write as an empty text.
    expect([alert.header, alert.message ?? '', alert.buttons[0].text]).toEqual(expected);
  });
});
