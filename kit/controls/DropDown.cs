using Nexo;

namespace Kit;

/// <summary>Shows one of several choices, and all of them when it is pressed.</summary>
public sealed class DropDown : Component
{
    private readonly IReadOnlyList<string> _choices;
    private readonly string _hint;
    private Label _caption = null!;

    internal DropDown(IReadOnlyList<string> choices, string hint) => (_choices, _hint) = (choices, hint);

    /// <summary>Told the number of the choice that the player has made.</summary>
    public event Action<int>? Changed;

    /// <summary>The number of the choice, from 0; below that, nothing is chosen yet.</summary>
    public int Chosen
    {
        get;
        set
        {
            field = value;
            Show();
        }
    } = -1;

    internal ref Label Caption => ref _caption;

    /// <summary>Shows the choices until one is made or something else is touched.</summary>
    public void Open()
    {
        Sounds.Play("uitap");
        ChoiceList.Open(Object, _choices, Chosen, Choose);
    }

    private void Choose(int number)
    {
        Sounds.Play("uitap");
        if (number != Chosen)
        {
            Chosen = number;
            Guard.Raise(Changed, number);
        }
    }

    private void Show()
    {
        var hasChoice = Chosen >= 0 && Chosen < _choices.Count;
        _caption.Color = hasChoice ? Styles.Body.Color : Styles.Hint.Color;
        _caption.Text = hasChoice ? _choices[Chosen] : _hint;
    }
}
