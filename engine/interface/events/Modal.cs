namespace Nexo;

/// <summary>
/// Keeps all touches and keys from what lies below the canvas of its object, the farm too, while the game goes on. A finger that was
/// down before ends what it has begun.
/// </summary>
public sealed class Modal : Component
{
    /// <summary>Whether the game itself hears of no new touches and keys now.</summary>
    public static bool IsOpen => Uppermost != null;

    internal static Modal? Uppermost => Stage.Current.Modals is [.., var last] ? last : null;

    /// <summary>Whether touches end at a canvas.</summary>
    internal static bool IsOn(Canvas canvas)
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
