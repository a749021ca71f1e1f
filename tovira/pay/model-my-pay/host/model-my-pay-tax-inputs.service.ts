/*
 * Implements the tax inputs contract on top of the gateway client. Answers that may be empty are
 * turned into usable values here, before they reach the feature.
 */
import { inject, Injectable } from '@angular/core';
import { GatewayClient, pathSegment, type GatewayPath, type MaybeEmpty } from '@frame/http';
import { map, switchMap, type Observable } from 'rxjs';
import { ModelMyPayApi } from '../contracts';
import { ModelMyPayPath, type CurrentW4Info, type StateTaxInfoSetup } from '../model-my-pay-api';
import { readStateTaxInfo } from './read-answers';

@Injectable()
export class ModelMyPayTaxInputsService extends ModelMyPayApi {
  private readonly gateway = inject(GatewayClient);

  getCurrentW4Info(): Observable<CurrentW4Info> {
    return this.gateway.get(ModelMyPayPath.currentW4);
  }

  getCurrentW4Pdf(tenantId: string): Observable<ArrayBuffer> {
    // The PDF takes two requests, since its path comes from the federal field of the first answer.
    // That path is split and encoded piece by piece so its slashes remain separators, and empty
    // pieces are dropped: '/us/w4.pdf' becomes 'us/w4.pdf' under the template path. An answer
    // without a body gives an empty buffer, which the viewer shows as an error.
    return this.getCurrentW4Info().pipe(
      map(
        ({ federal }): GatewayPath =>
          `${ModelMyPayPath.formTemplate}/${federal.split('/').filter(Boolean).map(pathSegment).join('/')}`,
      ),
      switchMap(path =>
        this.gateway.request<ArrayBuffer>('GET', path, { params: { tenantId }, responseType: 'arraybuffer' }),
      ),
      map(({ body }) => body ?? new ArrayBuffer(0)),
    );
  }

  getStateTaxInputs(stateAbbreviation: string): Observable<StateTaxInfoSetup> {
    return this.gateway
      .get<MaybeEmpty<StateTaxInfoSetup>>(ModelMyPayPath.stateTaxInputs, { query: { stateAbbreviation } })
      .pipe(map(readStateTaxInfo));
  }
}
