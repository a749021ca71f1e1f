import { Injectable, Injector, inject } from '@angular/core';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { MyselfNavigationService } from '../people/profile-navigation';
import { BusinessIntelligenceService } from './business-intelligence.service';
import { PelloraLearningService } from './pellora-learning.service';

/** Opens a page by its id, including pages outside this app. */
@Injectable({ providedIn: 'root' })
export class PageOpenerService {
  private readonly injector = inject(Injector);
  private readonly pages = inject(PagesService);
  private readonly navigation = inject(NavigationDataService);
  private readonly userService = inject(MyselfNavigationService);
  private readonly businessIntelligence = inject(BusinessIntelligenceService);
  private readonly pelloraLearning = inject(PelloraLearningService);

  /** @param searchKeyword the search word that found the page, for pages that can highlight the matching entry */
  open(id: string, searchKeyword?: string): unknown {
    const page = this.pages.getPageByPageName(id);
    if (page?.navAction) return page.navAction(this.injector);
    if (id === 'BusinessIntelligence') return this.businessIntelligence.navigateToReporting();
    if (id === 'PelloraLearning') return this.pelloraLearning.launchPelloraLearningApp();
    if (id === 'PersonHubPage' && searchKeyword) return this.userService.gotoMyself(searchKeyword);
    return this.navigation.forward(id, page?.defaultParams ? { params: page.defaultParams } : undefined);
  }
}
