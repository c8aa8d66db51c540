using System.Runtime.CompilerServices;

namespace Vrelworks.DataBinding.Core;

/// <summary>Puts together the text that names the items of a list by their numbers.</summary>
/// <param name="itemPath">The path that all items share, without their numbers.</param>
public ref struct ListText(string itemPath)
{
    private DefaultInterpolatedStringHandler _text = new(0, 0);
    private bool _isBegun;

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
    public void Write(Context context, string path)
    {
        if (!_isBegun)
        {
            _text.AppendLiteral("null");
        }

        context.SetText(path, ref _text);
    }
}
