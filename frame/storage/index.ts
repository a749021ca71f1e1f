export * from './file-saver.service';
export * from './file-system.service';
export * from './secure-storage.service';
export * from './storage.service';
