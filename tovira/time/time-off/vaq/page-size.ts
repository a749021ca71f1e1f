/*
 * Gives the environment's default page size, or 30 if none is set; needs an injection context.
 */
import { inject } from '@angular/core';
import { environment } from '@frame/contracts';

export const injectPageSize = (): number => inject(environment).defaultPageSize ?? 30;
