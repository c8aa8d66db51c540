using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// A page of the developer console. Its instance exists as long as the game, so its fields keep what the developer entered.
/// </summary>
internal abstract class DeveloperPage
{
    /// <summary>Raised when the page has to be rebuilt. The argument is whether to scroll to its top.</summary>
    public event Action<bool>? RebuildRequested;

    /// <summary>The title of the page in the console's menu.</summary>
    public abstract string Name { get; }

    /// <summary>Whether the page is narrow, so that the farm beside it stays visible.</summary>
    public virtual bool IsNarrow => false;

    /// <summary>Creates the content of the page, from top to bottom. Called each time the page is shown.</summary>
    public abstract IEnumerable<SceneObject?> Build();

    /// <summary>Closes the console before it runs the action, because the console would cover the dialog or menu that the action opens.</summary>
    protected static void CloseConsoleAndRun(Action action)
    {
        DeveloperPanel.Close();
        action();
    }

    /// <summary>Builds the page again. Must be called when it has to show other controls.</summary>
    protected void Rebuild(bool scrollToTop = true) => RebuildRequested?.Invoke(scrollToTop);
}
