import { inject } from '@angular/core';
import { isLoggedIn$, runningInLumeno } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { take } from 'rxjs';

/**
 * Leaves a callback page that was opened without an answer, for example by a reload after its code was exchanged.
 * Inside the shell, the shell decides where a signed-in user goes.
 */
export function callbackLeaver(): () => void {
  const navigation = inject(NavigationDataService);
  const isLoggedIn = inject(isLoggedIn$).pipe(take(1));
  const isInShell = inject(runningInLumeno);
  return () =>
    void isLoggedIn.subscribe(signedIn =>
      signedIn && !isInShell ? navigation.home() : navigation.setRootPage('LoginPage'),
    );
}
