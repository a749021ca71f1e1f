import { Component } from '@angular/core';
import { OauthCallbackPage } from './oauth-callback.page';

/** Like `OauthCallbackPage`, for companies with the AuthN service. */
@Component({
  selector: 'pla-authn-callback',
  imports: [OauthCallbackPage],
  host: { class: 'no-auth-page' },
  template: '<pla-oauth-callback />',
})
export class AuthNCallbackPage {}
