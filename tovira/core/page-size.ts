import { inject } from '@angular/core';
import { environment } from '@frame/contracts';

/** How many entries a list loads at a time. */
export const injectPageSize = (): number => inject(environment).defaultPageSize ?? 30;
