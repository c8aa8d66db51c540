using System.Runtime.CompilerServices;

namespace Vrelworks.DataBinding.Core;

/// <summary>
/// Builds the value of a <see cref="NexoComponents.ListComponentBinding">ListComponentBinding</see> from the indexes of its items.
/// </summary>
/// <param name="itemPath">The common path of the items, without their indexes.</param>
public ref struct ListValueBuilder(string itemPath)
{
    private DefaultInterpolatedStringHandler _text = new(0, 0);
    private bool _hasItems;

    public readonly bool IsEmpty => !_hasItems;

    public void Add(int itemIndex)
    {
        _text.AppendLiteral(_hasItems ? "," : "");
        _text.AppendLiteral(itemPath);
        _text.AppendLiteral(".");
        _text.AppendFormatted(itemIndex);
        _hasItems = true;
    }

    /// <summary>
    /// Adds the list items with the indexes from <paramref name="first"/> up to, but not including, <paramref name="end"/>.
    /// </summary>
    public void Add(int first, int end)
    {
        for (var itemIndex = first; itemIndex < end; itemIndex++)
        {
            Add(itemIndex);
        }
    }

    /// <summary>
    /// Stores the list in the context, at the given path. If the list is empty, stores <paramref name="emptyValue"/> instead.
    /// </summary>
    /// <param name="emptyValue">The value for a list without items.</param>
    public void Write(Context context, string path, string emptyValue = "null")
    {
        if (IsEmpty)
        {
            _text.AppendLiteral(emptyValue);
        }

        context.SetText(path, ref _text);
    }
}
