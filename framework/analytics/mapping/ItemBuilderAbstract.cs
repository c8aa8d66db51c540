namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Base class for builders of product contents that consist of several items.</summary>
public abstract class ItemBuilderAbstract<T>
    where T : ItemBuilderAbstract<T>
{
    private List<SKUGemMappingItem>? _items;

    /// <summary>The items, or null if none were added.</summary>
    protected SKUGemMappingItem[]? Items => _items?.ToArray();

    public T AddItem(string? itemId, string? type, int amount)
    {
        _items ??= [];
        _items.Add(new SKUGemMappingItem(itemId, type, amount));
        return (T)this;
    }

    public T AddItem(string? type, int amount) => AddItem(null, type, amount);

    public abstract bool IsValid(out string? errorMessage);
}
