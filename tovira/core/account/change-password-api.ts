/** POST `ChangePasswordRequest` with the access token; 204, or 400 with a `ChangePasswordFailure`. */
export const CHANGE_PASSWORD_PATH = '/api/v1/auth/change-password';

export interface ChangePasswordRequest {
  oldPassword: string;
  newPassword: string;
}

/** Why a password was refused. `token` and `param` fill the placeholders in the text for this code. */
export interface ChangePasswordFailure {
  code: number;
  token?: string;
  param?: string;
}
