// One file for all views: they share most of their code, so the build makes a single chunk.
export * from './ptm-team-time-off-detail.component';
export * from './ptm-team-time-off-list.component';
export * from './ptm-team-time-off-overview.component';
