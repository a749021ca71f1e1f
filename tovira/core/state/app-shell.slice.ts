/*
 * Reduces the actions about the menu, modals and toolbar to four independent-looking flags, of
 * which the two for modals change together. Each handler copies the state and keeps the flags it
 * doesn't name.
 */
import { createReducer, on } from '@ngrx/store';
import * as App from './app.actions';

/** State of everything around the pages: menu, toolbar and modals. */
export interface AppShellState {
  menuOpen: boolean;
  modalOpen: boolean;
  /**
   * Never true without `modalOpen`. The latest detected modal decides: one dispatched without an
   * argument sets this back to false.
   */
  lightColorModalOpen: boolean;
  currentPageHasToolbar: boolean;
}

const initialState: AppShellState = {
  menuOpen: false,
  modalOpen: false,
  lightColorModalOpen: false,
  currentPageHasToolbar: false,
};

export const appShellReducer = createReducer(
  initialState,
  on(App.AppShellMenuOpened, state => ({ ...state, menuOpen: true })),
  on(App.AppShellMenuClosed, state => ({ ...state, menuOpen: false })),
  on(App.AppShellModalDetected, (state, { isLightColored }) => ({
    ...state,
    modalOpen: true,
    lightColorModalOpen: isLightColored,
  })),
  on(App.AppShellModalsClosed, state => ({ ...state, modalOpen: false, lightColorModalOpen: false })),
  on(App.PageWithToolbarEntered, state => ({ ...state, currentPageHasToolbar: true })),
  on(App.PageWithoutToolbarEntered, state => ({ ...state, currentPageHasToolbar: false })),
);
