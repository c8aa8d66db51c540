using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// A page of the developer console. The instance exists until the game ends, so its fields keep the developer's input.
/// </summary>
internal abstract class DeveloperPage
{
    /// <summary>Raised when the page must be rebuilt. The argument specifies whether to scroll to the top.</summary>
    public event Action<bool>? RebuildRequested;

    /// <summary>The title of the page in the console's menu.</summary>
    public abstract string Name { get; }

    /// <summary>Whether the page is narrow, so that the farm beside it stays visible.</summary>
    public virtual bool IsNarrow => false;

    /// <summary>Creates the content of the page, from top to bottom. Called each time the page is shown.</summary>
    public abstract IEnumerable<SceneObject?> Build();

    /// <summary>Closes the console and runs an action that opens a dialog or menu, which the console would otherwise cover.</summary>
    protected static void CloseConsoleAndRun(Action action)
    {
        DeveloperPanel.Close();
        action();
    }

    /// <summary>Rebuilds the page. Must be called when the page needs to show different controls.</summary>
    protected void Rebuild(bool scrollToTop = true) => RebuildRequested?.Invoke(scrollToTop);
}
