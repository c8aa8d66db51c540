using Nexo;

namespace Kit;

/// <summary>A box that shows the selected choice and opens a list of all choices when it is pressed.</summary>
public sealed class DropDown : Component
{
    private readonly IReadOnlyList<string> _choices;
    private readonly string _hint;
    private Label _caption = null!;

    internal DropDown(IReadOnlyList<string> choices, string hint)
    {
        _choices = choices;
        _hint = hint;
    }

    /// <summary>Raised with the index of the new choice when the player has selected a different one.</summary>
    public event Action<int>? Changed;

    /// <summary>The index of the selected choice, or a negative number if there is none.</summary>
    public int SelectedIndex
    {
        get;
        set
        {
            field = value;
            UpdateCaption();
        }
    } = -1;

    internal ref Label Caption => ref _caption;

    /// <summary>Opens the list of choices.</summary>
    public void Open()
    {
        Sounds.Play("uitap");
        ChoiceList.Open(Object, _choices, SelectedIndex, Select);
    }

    private void Select(int index)
    {
        Sounds.Play("uitap");
        if (index != SelectedIndex)
        {
            SelectedIndex = index;
            SafeInvoker.Raise(Changed, index);
        }
    }

    private void UpdateCaption()
    {
        var hasChoice = SelectedIndex >= 0 && SelectedIndex < _choices.Count;
        _caption.Color = hasChoice ? Styles.Body.Color : Styles.Placeholder.Color;
        _caption.Text = hasChoice ? _choices[SelectedIndex] : _hint;
    }
}
