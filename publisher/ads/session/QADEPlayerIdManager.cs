using Nexo;

namespace Quenza.Ads;

/// <summary>Shows the player's IDs to testers.</summary>
public sealed class QADEPlayerIdManager : Component
{
    private const string Network = "18";
    private const string Unknown = "N/A";

    public Label PlayerId = null!;
    public Label AnonymousId = null!;

    protected override void OnCreated()
    {
        var player = QADEManager.Instance?.Context.UserContext.PlayerId;
        PlayerId.Text = string.IsNullOrWhiteSpace(player) ? Unknown : $"{Network}:{player}";
        var anonymous = NativeInterface.getAnonymousQid();
        AnonymousId.Text = string.IsNullOrWhiteSpace(anonymous) ? Unknown : anonymous;
    }
}
