// One file for the build: they share most of their parts.
export * from './ptm-team-time-off-detail.component';
export * from './ptm-team-time-off-list.component';
export * from './ptm-team-time-off-overview.component';
