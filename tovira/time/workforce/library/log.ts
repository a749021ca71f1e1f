import { currentLogger } from '@frame/logging';

type Tag = 'apiCalls' | 'mlkSavePunches' | 'UniversalLinks';

export const libraryLog = {
  info: (tag: Tag, message: string): void => currentLogger()?.info(message, { context: tag }),

  consoleAndInfo(tag: Tag, message: string): void {
    console.info(`${tag}: ${message}`);
    libraryLog.info(tag, message);
  },
};
