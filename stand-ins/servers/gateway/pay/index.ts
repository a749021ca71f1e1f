import type { MakeGatewayArea } from '../area';
import { directDepositsArea } from './direct-deposits';
import { retirementArea } from './retirement';
import { statementsArea } from './statements';
import { taxFormsArea } from './tax-forms';
import { thirdPartyPayArea } from './third-party-pay';

export const payAreas: MakeGatewayArea[] = [
  statementsArea,
  directDepositsArea,
  retirementArea,
  taxFormsArea,
  thirdPartyPayArea,
];
