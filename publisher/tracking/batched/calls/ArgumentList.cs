using System.Collections;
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
            _entries.Add($"{name}={ToText(value)}");
        }
    }

    public override string ToString() => string.Join(',', _entries);

    private static string? ToText(object value) => value is IEnumerable items and not string
        ? string.Join(',', items.Cast<object>())
        : Convert.ToString(value, CultureInfo.InvariantCulture);
}
