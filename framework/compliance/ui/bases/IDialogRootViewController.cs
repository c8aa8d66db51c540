using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The place above the game where dialogs are shown, one at a time.</summary>
public interface IDialogRootViewController
{
    /// <summary>Shows a window in place of the one before.</summary>
    /// <param name="build">Asked again when the screen takes another shape.</param>
    void Show(Func<UiPart> build);

    /// <summary>Takes the window away.</summary>
    void Clear();

    /// <summary>A prototype bears the sign of the program in place of a game's own name.</summary>
    void SetIsPrototype(bool value);

    void DestroyAll();
}
