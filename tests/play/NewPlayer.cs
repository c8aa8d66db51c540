using Game;
using Nexo;

namespace Play;

/// <summary>Somebody who opens the game for the first time: he accepts the terms by a tap on their button, as everybody has to.</summary>
internal static class NewPlayer
{
    /// <summary>The place of the button that accepts the terms, in the window as it first opens.</summary>
    public static readonly (double X, double Y) Accept = (0.749, 0.558);

    private const string Accepted = "data_policy_terms_of_services_status";

    /// <summary>Plays until the terms are accepted; at once when they are.</summary>
    public static void AcceptTerms(HeadlessHost host)
    {
        const int Patience = 2000;
        for (var frames = 0; Preferences.GetInt(Accepted) == 0; frames++)
        {
            if (frames > Patience)
            {
                throw new TimeoutException("The terms are not asked for.");
            }

            if (SceneObject.Find("Compliance") is { ActiveInHierarchy: true } dialogs && dialogs.GetInChildren<Button>() is { } accept)
            {
                host.Run(0.4);
                host.Tap(accept.Object);
            }

            host.RunFrames();
        }
    }

    /// <summary>Leaves a folder with which the game begins as for somebody who has accepted the terms and then gone away.</summary>
    public static void AcceptTerms(string folder)
    {
        using var host = new HeadlessHost(FirstScene.Build, folder);
        AcceptTerms(host);
    }
}
