using Kit;
using Nexo;

namespace Outside.Identifiers;

public enum TrackingAnswer
{
    Open,

    /// <summary>Somebody else has refused for the owner, such as his parents.</summary>
    Restricted,
    Refused,
    Allowed,
}

/// <summary>Whether programs may follow the owner of the phone through others. Only some phones want that asked.</summary>
public sealed class TrackingQuestion
{
    private const string Key = "tracking_answer";
    private const string IsWantedKey = "tracking_is_asked";

    /// <summary>Off unless a developer wants a phone of that kind. Programs look once, at their start.</summary>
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

    /// <summary>Asks the owner over the running program, once for all times; later calls get his answer.</summary>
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
            Ui.DialogButtons(Choice("Do not allow", TrackingAnswer.Refused), Choice("Allow", TrackingAnswer.Allowed)));

        UiBuilder Choice(string caption, TrackingAnswer answer) => Ui.Button(caption, Styles.Orange).OnClick(() => dialog.Close(() =>
        {
            Answer = answer;
            onAnswer(answer);
        }));
    }

    /// <summary>Leaves the program for the page on which the owner can change his answer.</summary>
    public void OpenSettings() => Overlay.Show(overlay =>
    {
        var page = new Dialog("Settings") { OnCancel = () => overlay.Close() };
        var line = Ui.Switch("This game may follow me", out var isAllowed);
        isAllowed.IsOn = Answer == TrackingAnswer.Allowed;
        isAllowed.Changed += isOn => Answer = isOn ? TrackingAnswer.Allowed : TrackingAnswer.Refused;
        return page.Build(
            Ui.Badge("Practice phone: nobody follows you"),
            line,
            Ui.DialogButtons(Ui.Button("Back to the game", Styles.Green).OnClick(page.Cancel)));
    });

    private static void Keep(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.SaveSoon();
    }
}
