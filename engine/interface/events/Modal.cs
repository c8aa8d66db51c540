namespace Nexo;

/// <summary>Blocks touches and keys for everything below the canvas of its object, including the game world.</summary>
/// <remarks>The game continues to run. Touches that have already started are not interrupted.</remarks>
public sealed class Modal : Component
{
    /// <summary>Whether a modal element is open. While one is open, the game receives no new touches or keys.</summary>
    /// <remarks><see cref="Key.DeveloperConsole"/> still reaches the game.</remarks>
    public static bool IsOpen => Topmost != null;

    internal static Modal? Topmost => Stage.Current.Modals.LastOrDefault();

    /// <summary>Returns whether a canvas blocks touches for everything below.</summary>
    internal static bool BlocksBelow(Canvas canvas)
    {
        foreach (var modal in Stage.Current.Modals)
        {
            if (modal.Object.GetInParents<Canvas>() == canvas)
            {
                return true;
            }
        }

        return false;
    }

    protected override void OnEnabled() => Stage.Current.Modals.Add(this);

    protected override void OnDisabled() => Stage.Current.Modals.Remove(this);
}
