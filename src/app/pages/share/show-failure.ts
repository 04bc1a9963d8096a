import type { CustomToastService } from '../../service/custom-toast.service';
import type { Result } from '../../service/model/result';

/** Tells why the cloud has not done what it was asked; no reply means that it couldn't be asked. */
export function showFailure(toast: CustomToastService, reply: Result | null): void {
  if (reply) toast.showErrorToast(reply.code, reply.message);
  else toast.showMessageToast('network_error');
}
