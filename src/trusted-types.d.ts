type Rule = (text: string) => string | null

interface Rules {
  createHTML?: Rule
  createScriptURL?: Rule
}

/** The browser's guard: the main page takes no text as markup or code that no policy has passed. */
declare var trustedTypes: {
  createPolicy(name: string, rules: Rules): { createHTML(markup: string): string }
}
