/*
 * Fills two labels once, when the component is created: a player ID gets the network prefix, so 42
 * appears as 18:42, and a missing or blank ID appears as N/A.
 */
using Nexo;

namespace Quenza.Ads;

/// <summary>Shows the player's IDs to testers.</summary>
public sealed class QADEPlayerIdManager : Component
{
    private const string Network = "18";
    private const string Unknown = "N/A";

    public Label PlayerIdLabel = null!;
    public Label AnonymousIdLabel = null!;

    protected override void OnCreated()
    {
        var player = QADEManager.Instance?.Context.UserContext.PlayerId;
        PlayerIdLabel.Text = string.IsNullOrWhiteSpace(player) ? Unknown : $"{Network}:{player}";
        var anonymous = NativeInterface.getAnonymousQid();
        AnonymousIdLabel.Text = string.IsNullOrWhiteSpace(anonymous) ? Unknown : anonymous;
    }
}
