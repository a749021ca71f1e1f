import type { MakeGatewayArea } from '../area';
import { directDepositsArea } from './direct-deposits';
import { modelMyPayArea } from './model-my-pay';
import { retirementArea } from './retirement';
import { statementsArea } from './statements';
import { taxFormsArea } from './tax-forms';
import { thirdPartyPayArea } from './third-party-pay';

export const payAreas: MakeGatewayArea[] = [
  statementsArea,
  modelMyPayArea,
  directDepositsArea,
  retirementArea,
  taxFormsArea,
  thirdPartyPayArea,
];
