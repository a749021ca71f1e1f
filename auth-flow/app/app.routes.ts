/*
 * Makes the sign-in callback routes the whole route table here.
 */
import { Routes } from '@angular/router';
import { signInCallbackRoutes } from '../auth';

export const routes: Routes = signInCallbackRoutes();
