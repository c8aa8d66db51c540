using Game;
using Nexo;

namespace Play;

/// <summary>Accepts the terms by clicking their button, as every new player must.</summary>
internal static class NewPlayer
{
    /// <summary>The position of the button that accepts the terms in a newly opened window, from 0 to 1 from the upper left.</summary>
    public static readonly (double X, double Y) AcceptButton = (0.749, 0.558);

    private const string AcceptedKey = "data_policy_terms_of_services_status";

    /// <summary>Runs the game until the terms are accepted. Returns immediately if they already are.</summary>
    public static void AcceptTerms(HeadlessHost host)
    {
        const int MaxFrames = 2000;
        for (var frame = 0; Preferences.GetInt(AcceptedKey) == 0; frame++)
        {
            if (frame > MaxFrames)
            {
                throw new TimeoutException($"The dialog with the terms has not appeared within {MaxFrames} frames.");
            }

            var dialogs = SceneObject.Find("Compliance");
            if (dialogs is { ActiveInHierarchy: true } && dialogs.GetInChildren<Button>() is { } acceptButton)
            {
                // Wait until the dialog has finished its opening animation.
                host.Run(0.4);
                host.Tap(acceptButton.Object);
            }

            host.RunFrames();
        }
    }

    /// <summary>Creates a data folder in which the terms are accepted, but the game has not been played.</summary>
    public static void AcceptTerms(string folder)
    {
        using var host = new HeadlessHost(FirstScene.Build, folder);
        AcceptTerms(host);
    }
}
