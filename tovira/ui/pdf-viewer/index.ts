export * from './pdf-viewer.component';
