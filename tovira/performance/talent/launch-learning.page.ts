import { Component, inject, type OnInit } from '@angular/core';
import { PelloraLearningService } from '@tovira/core/links/pellora-learning.service';
import { PlaSharedModule } from '@tovira/ui';

/** Opens the learning app, as the home page's link does. Users who come back can open it again with the button. */
@Component({
  selector: 'pla-launch-learning',
  imports: [PlaSharedModule],
  template: `
    <ion-header><pla-app-bar defaultHref="/home" [pageTitle]="'pellora.Learning' | translate" /></ion-header>
    <ion-content>
      <pla-list-placeholder icon="school" showAction lblActionButton="mobile.talent.learning.open" (action)="launch()">
        {{ 'mobile.talent.learning.ownApp' | translate }}
      </pla-list-placeholder>
    </ion-content>
  `,
})
export class LaunchLearningPage implements OnInit {
  private readonly learning = inject(PelloraLearningService);

  ngOnInit(): void {
    this.launch();
  }

  protected launch(): void {
    this.learning.launchPelloraLearningApp();
  }
}
