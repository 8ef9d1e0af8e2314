/** How the app runs: for its builders, for its users, or under test. */
export type IntegrationMode = 'develop' | 'release' | 'unitTest' | 'integrationTest';
