import help from "../shop/welfares/welfares_help_window";

export default () => {
  const window = help();
  const components = window.components?.map((component) => ({ ...component, type: "guild_help_window" }));
  return { ...window, name: "guild_help_window", components };
};
