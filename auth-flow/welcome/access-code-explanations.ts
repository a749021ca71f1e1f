export * from './company-access-code-explanation.component';
export * from './company-access-code-or-url-explanation.component';
