using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The place above the game where dialogs are shown, one at a time.</summary>
public interface IDialogRootViewController
{
    /// <summary>A prototype bears a sign in place of the game's name, and has no customer support.</summary>
    bool IsPrototype { get; set; }

    /// <summary>The picture with the game's name.</summary>
    string Logo { get; }

    /// <summary>Shows a window in place of the one before.</summary>
    void Show(UiPart window);

    /// <summary>Takes the window away, unless another one takes its place by the next frame.</summary>
    void Clear();

    void DestroyAll();
}
