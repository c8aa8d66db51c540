using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Formats the names and values of non-null arguments: <c>$"{value}{attribute}"</c> becomes <c>value=3,attribute=a</c>.
/// </summary>
[InterpolatedStringHandler]
internal readonly struct ArgumentInterpolatedStringHandler(int literalLength, int formattedCount)
{
    private readonly List<string> _entries = new(formattedCount + literalLength);

    public void AppendFormatted(object? value, [CallerArgumentExpression(nameof(value))] string name = "")
    {
        if (value != null)
        {
            _entries.Add($"{name}={Convert.ToString(value, CultureInfo.InvariantCulture)}");
        }
    }

    /// <summary>Appends the elements of an array. Throws if the array is null.</summary>
    public void AppendFormatted(Array? values, [CallerArgumentExpression(nameof(values))] string name = "") =>
        _entries.Add($"{name}={string.Join(',', values!.Cast<object>())}");

    public override string ToString() => string.Join(',', _entries);
}
