export * from './company-access-code-explanation.component';
export * from './company-access-code-or-url-explanation.component';
export * from './lumeno-welcome-carousel.component';
export * from './sign-in-help.component';
