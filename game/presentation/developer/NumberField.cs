using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a whole number of the debug console and takes a new one from the keyboard.</summary>
internal sealed class NumberField(DebugOption option, Label label) : Component
{
    private const string Cursor = "_";
    private string? _typed;

    /// <summary>Waits for digits; the next confirmation takes them.</summary>
    public void Begin()
    {
        End();
        _typed = "";
        HostInput.TextTyped += Type;
        HostInput.KeyPressed += Take;
        Refresh();
    }

    /// <summary>Takes what was typed, if it is a number.</summary>
    public void End()
    {
        var typed = _typed;
        Stop();
        if (int.TryParse(typed, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
        {
            Guard.Run(() => option.Value = number);
        }

        Refresh();
    }

    public void Refresh() => label.Text = _typed == null ? option.Value.ToString(CultureInfo.InvariantCulture) : _typed + Cursor;

    protected override void OnEnabled() => Refresh();

    protected override void OnDisabled() => Stop();

    private void Type(string text)
    {
        _typed += string.Concat(text.Where(static c => char.IsAsciiDigit(c) || c == '-'));
        Refresh();
    }

    private void Take(Key key)
    {
        if (key == Key.Enter)
        {
            End();
        }
        else if (key == Key.Backspace && _typed is { Length: > 0 })
        {
            _typed = _typed[..^1];
            Refresh();
        }
    }

    private void Stop()
    {
        _typed = null;
        HostInput.TextTyped -= Type;
        HostInput.KeyPressed -= Take;
    }
}
