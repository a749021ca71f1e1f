/*
 * Serves the ptm clock: whether the employee may punch here, the time format, today's shift,
 * recent punches and the punch itself. Each route finds the user first and reads or changes their
 * working time record, which holds all the state. A new punch and the recent ones go through the
 * same conversion, so both look alike to the client. The labor groups and the checks of a transfer
 * come from the common ptm helpers.
 */
import { type Company, type Person, today } from '@stand-ins/records';
import {
  type PtmActiveEmployee,
  type PtmEmployeeSchedule,
  type PtmPunchRequest,
  type PtmRecentActivity,
  type PtmSetupSummary,
  PtmTimeClockPath,
} from '@tovira/time/time-clock/ptm/ptm-time-clock-api';
import { badRequest, forbidden } from '../../problem';
import { usesAmPm } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { userOf } from './access';
import { laborChoice } from './labor';
import { checkPtmOptions, laborOfPtmOptions, PTM_GROUPS, ptmAnswer, ptmEmpId } from './ptm-common';
import { type Punch, withOffset, workingTimeOf } from './working-time';

/** Salaried employees use the terminal in the office. */
const mayPunchByPhone = ({ payBasis }: Person) => payBasis === 'hourly';

/**
 * A kind that ends with "start" begins an interruption of work, so it counts as "Out" like a
 * clock-out. Everything else is "In", also a transfer, which isTransfer tells apart.
 */
function shown(company: Company, { id, kind, at, labor, position }: Punch): PtmRecentActivity {
  return {
    id,
    direction: kind === 'out' || kind.endsWith('start') ? 'Out' : 'In',
    isTransfer: kind === 'transfer',
    punchTime: withOffset(at),
    laborMetrics: PTM_GROUPS.flatMap(({ groupName, kind }) => {
      // Groups for which the punch has no matching labor choice are left out instead of being
      // shown empty.
      const choice = laborChoice(company, kind, labor[kind]);
      return choice ? [{ type: groupName, value: choice.name }] : [];
    }),
    gpsCoordinates: position && `${position.latitude}, ${position.longitude}`,
  };
}

/** The ptm clock. It has a single button, which alternates between clocking in and out. */
export const ptmTimeClockArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PtmTimeClockPath.activeEmployee, request => {
      const user = userOf(request, 'PTM');
      return ptmAnswer<PtmActiveEmployee>({
        empId: ptmEmpId(user),
        isPunchEnabled: mayPunchByPhone(user),
      });
    });

    gateway.get(PtmTimeClockPath.setupSummary, request => {
      const user = userOf(request, 'PTM');
      const timePattern = usesAmPm(user) ? 'h:mm tt' : 'HH:mm';
      return ptmAnswer<PtmSetupSummary>({
        isDevicePunchAllowed: mayPunchByPhone(user),
        timePattern,
      });
    });

    gateway.get(PtmTimeClockPath.schedule, request => {
      // Only the first shift of the day is shown. On a day without shifts, at(0) is undefined and
      // the answer is null.
      const shift = workingTimeOf(userOf(request, 'PTM')).shiftsOn(today()).at(0);
      return ptmAnswer<PtmEmployeeSchedule | null>(
        shift ? { startTime: withOffset(shift.start), endTime: withOffset(shift.end) } : null,
      );
    });

    gateway.get(PtmTimeClockPath.recentActivity, request =>
      ptmAnswer(
        workingTimeOf(userOf(request, 'PTM'))
          .recentPunches(14)
          .map(punch => shown(request.company, punch)),
      ),
    );

    gateway.post<{ Body: PtmPunchRequest | undefined }>(PtmTimeClockPath.punch, request => {
      const user = userOf(request, 'PTM');
      const time = workingTimeOf(user);
      const transfer = request.body?.transfer;
      // All refusals come before time.punch, so a refused request records nothing. The permission
      // is checked here again, because isPunchEnabled and isDevicePunchAllowed only inform the
      // client.
      if (!mayPunchByPhone(user)) throw forbidden('You cannot punch on this device.');
      if (transfer && !time.isClockedIn) throw badRequest('Clock in before you transfer.');
      if (transfer) checkPtmOptions(request.company, user, transfer);
      // A transfer passes on labor only for the groups in the request. Without one, isClockedIn is
      // read before the punch changes it.
      const punch = transfer
        ? time.punch('transfer', { labor: laborOfPtmOptions(request.company, transfer) })
        : time.punch(time.isClockedIn ? 'out' : 'in');
      return ptmAnswer(shown(request.company, punch));
    });
  },
});
