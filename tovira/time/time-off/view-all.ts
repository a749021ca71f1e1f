import { inject } from '@angular/core';
import { NavigationDataService, type PageId } from '@frame/navigation';
import { viewAllAction, type AppBarAction } from '@tovira/ui';

/** The rows of a list that the hub shows. */
export const SUMMARY_ROWS = 3;

/** The action of a section's heading that opens its whole list. Call it in an injection context. */
export function viewAll(page: PageId, params?: Record<string, string>): AppBarAction[] {
  const navigation = inject(NavigationDataService);
  return [
    {
      ...viewAllAction(() => navigation.forward(page, { params })),
      daKey: `view-all-${params?.['type'] ?? page}`,
    },
  ];
}
