using Nexo;

namespace MenuSystem;

/// <summary>The base of every menu.</summary>
public abstract class Menu : Component;
