using System.Runtime.CompilerServices;

namespace Vrelworks.DataBinding.Core;

/// <summary>Puts together the text that names the items of a list by their numbers.</summary>
/// <param name="itemPath">The path that all items share, without their numbers.</param>
public ref struct ListText(string itemPath)
{
    private DefaultInterpolatedStringHandler _text = new(0, 0);
    private bool _isBegun;

    public readonly bool IsEmpty => !_isBegun;

    public void Add(int number)
    {
        _text.AppendLiteral(_isBegun ? "," : "");
        _text.AppendLiteral(itemPath);
        _text.AppendLiteral(".");
        _text.AppendFormatted(number);
        _isBegun = true;
    }

    /// <summary>Adds all numbers from one up to but without another.</summary>
    public void Add(int first, int end)
    {
        for (var number = first; number < end; number++)
        {
            Add(number);
        }
    }

    /// <summary>Shows the items in the list that follows a path.</summary>
    /// <param name="empty">Stands for a list without items.</param>
    public void Write(Context context, string path, string empty = "null")
    {
        if (IsEmpty)
        {
            _text.AppendLiteral(empty);
        }

        context.SetText(path, ref _text);
    }
}
