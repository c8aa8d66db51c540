using Kit;
using Nexo;

namespace Outside.Identifiers;

public enum TrackingAnswer
{
    Open,

    /// <summary>Tracking is not allowed, and the owner cannot change this, for example because of parental controls.</summary>
    Restricted,
    Refused,
    Allowed,
}

/// <summary>The permission to track the owner of the phone across other companies' apps and websites. Only some phones require it.</summary>
public sealed class TrackingQuestion
{
    private const string Key = "tracking_answer";
    private const string IsWantedKey = "tracking_is_asked";

    /// <summary>Whether the phone requires the permission. Off by default. Programs check this once, at startup.</summary>
    public bool IsWanted
    {
        get => Preferences.GetInt(IsWantedKey) != 0;
        set => Keep(IsWantedKey, value ? 1 : 0);
    }

    public TrackingAnswer Answer
    {
        get => (TrackingAnswer)Preferences.GetInt(Key);
        set => Keep(Key, (int)value);
    }

    /// <summary>Asks the owner for permission over the running program. Later calls return the first decision without asking again.</summary>
    public void Ask(Action<TrackingAnswer> onAnswer)
    {
        if (Answer != TrackingAnswer.Open)
        {
            MainThread.Post(() => onAnswer(Answer));
            return;
        }

        var dialog = new Dialog("May this game follow you?");
        dialog.Show(
            Ui.Badge("Practice phone: nobody follows you"),
            Ui.Text("It would like to know which other games and pages you visit, to choose advertising for you.", Styles.Body).Wrap(740),
            Ui.Answers(Choice("Do not allow", TrackingAnswer.Refused), Choice("Allow", TrackingAnswer.Allowed)));

        UiBuilder Choice(string caption, TrackingAnswer answer) => Ui.Button(caption, Styles.Orange).OnClick(() => dialog.Close(() =>
        {
            Answer = answer;
            onAnswer(answer);
        }));
    }

    /// <summary>Pauses the program and opens the settings in which the owner can change the permission.</summary>
    public void OpenSettings() => Overlay.Show(overlay =>
    {
        var page = new Dialog("Settings") { Refused = () => overlay.Close() };
        var line = Ui.Switch("This game may follow me", out var isAllowed);
        isAllowed.IsOn = Answer == TrackingAnswer.Allowed;
        isAllowed.Changed += isOn => Answer = isOn ? TrackingAnswer.Allowed : TrackingAnswer.Refused;
        return page.Build(
            Ui.Badge("Practice phone: nobody follows you"),
            line,
            Ui.Answers(Ui.Button("Back to the game", Styles.Green).OnClick(page.Refuse)));
    });

    private static void Keep(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.SaveSoon();
    }
}
