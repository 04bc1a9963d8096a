import { list, number, record, text } from '../../../utils/shape';
import { homeRecord, homeRecords, memberRecord } from '../../model/home';
import type { Cloud } from './cloud';

/** Homes, their members, invitations, and the gateways bound to a home. */
export const member = (cloud: Cloud) => ({
  getHomeList: () =>
    cloud.get('member-management/get-home-service', undefined, homeRecords(cloud.log)),

  createHome: (homeName: string, homeAddress: string, homeAreaCode?: string) =>
    cloud.post(
      'member-management/create-home-service',
      { homeName, homeAddress, homeAreaCode },
      homeRecord,
    ),

  renameHome: (homeId: string, newName: string, newAddress: string) =>
    cloud.post('member-management/rename-home-service', { homeId, newName, newAddress }),

  /** Sets the location; the name is the home's present one. */
  editHomeAddress: (homeId: string, newName: string, newAreaCode: string) =>
    cloud.post('member-management/rename-home-service', { homeId, newName, newAreaCode }),

  deleteHome: (homeId: string) => cloud.post('member-management/delete-home-service', { homeId }),

  setDefaultHome: (homeId: string) =>
    cloud.post('member-management/set-default-home-service', { homeId }),

  /** Hands the home over to that member. */
  setHomeOwner: (homeId: string, memberId: string) =>
    cloud.post('member-management/transfer-owner-service', { homeId, memberId }),

  exitHome: (homeId: string) => cloud.post('member-management/exit-home-service', { homeId }),

  /** Lets whoever scans it in, for five minutes. */
  getHomeQrcode: (homeId: string) =>
    cloud.getFresh(
      'member-management/get-home-qrcode-service',
      { homeId },
      record({ qrCode: text }),
    ),

  /** 1010: the invitation has expired. */
  scanCodeJoinHome: (qrCode: string) =>
    cloud.post('member-management/join-home-service', { qrCode }, record({ homeId: text })),

  /** 547: the user is no longer a member of the home. */
  getMemberList: (homeId: string) =>
    cloud.get('member-management/get-home-members-service', { homeId }, list(memberRecord)),

  addMember: (memberId: string, homeId: string, memberName: string) =>
    cloud.post('member-management/add-member-service', { memberId, homeId, memberName }),

  renameMember: (homeId: string, memberId: string, memberName: string) =>
    cloud.post('member-management/rename-member-service', { homeId, memberId, memberName }),

  deleteMember: (homeId: string, memberId: string) =>
    cloud.post('member-management/delete-member-service', { homeId, memberId }),

  /** The serial number of the home's gateway; empty when there is none. */
  getGatewayList: (homeId: string) =>
    cloud.get('member-management/home-gateway-service', { homeId }, text),

  /**
   * 801: the cloud does not know the gateway's one-time number yet, try again.
   * `engineering` 1: the gateway carries an installer's data.
   */
  bindGateway: (homeId: string, serialNo: string, randomNo: string, keep?: number) =>
    cloud.post(
      'member-management/home-gateway-service',
      { homeId, serialNo, randomNo, keep },
      record({ engineering: number }),
    ),

  /** `qrCode` is what follows "qrCode=" in the scanned text. */
  bindTouchPanelGatewayWithQRCode: (homeId: string, qrCode: string, keep = 1) =>
    cloud.post(
      'member-management/home-gateway-service',
      { homeId, qrCode, randomNo: null, keep },
      record({ serialNo: text }),
    ),

  deleteGateway: (homeId: string, serialNo: string) =>
    cloud.delete('member-management/home-gateway-service', { homeId, serialNo }),
});
