using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Names and values of those arguments that are set: $"{value}{attribute}" gives "value=3,attribute=a".</summary>
[InterpolatedStringHandler]
internal readonly struct ArgumentList(int literalLength, int formattedCount)
{
    private readonly List<string> _entries = new(formattedCount + literalLength);

    public void AppendFormatted(object? value, [CallerArgumentExpression(nameof(value))] string name = "")
    {
        if (value != null)
        {
            _entries.Add($"{name}={Convert.ToString(value, CultureInfo.InvariantCulture)}");
        }
    }

    /// <summary>Fails when there is no array to tell of.</summary>
    public void AppendFormatted(Array? values, [CallerArgumentExpression(nameof(values))] string name = "") =>
        _entries.Add($"{name}={string.Join(',', values!.Cast<object>())}");

    public override string ToString() => string.Join(',', _entries);
}
