/*
 * Collects the factories of the pay areas in one array without calling them, so a new pay area
 * reaches the users of this array once its factory is listed here.
 */
import type { MakeGatewayArea } from '../area';
import { benefitsArea } from './benefits';
import { directDepositsArea } from './direct-deposits';
import { givingArea } from './giving';
import { modelMyPayArea } from './model-my-pay';
import { retirementArea } from './retirement';
import { statementsArea } from './statements';
import { taxFormsArea } from './tax-forms';
import { thirdPartyPayArea } from './third-party-pay';

export const payAreas: MakeGatewayArea[] = [
  statementsArea,
  benefitsArea,
  givingArea,
  modelMyPayArea,
  directDepositsArea,
  retirementArea,
  taxFormsArea,
  thirdPartyPayArea,
];
