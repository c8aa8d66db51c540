using System.Collections;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Shows an item for each path that its value names, such as "order.list.item.0,order.list.item.1". Items that stay are kept.</summary>
public sealed class ListComponentBinding : ComponentBinding<SceneObject, string>
{
    private const string Nothing = "null";

    private readonly List<ListItemComponentBinding> _listItems = [];

    /// <summary>Builds an item; its root carries a <see cref="ListItemComponentBinding"/>.</summary>
    public Func<SceneObject> prefab = null!;

    /// <summary>Where the items hang; when left out, the content of the scroll view on its object.</summary>
    public SceneObject? scrollContent;

    /// <summary>Told when the items stand, before they are laid out.</summary>
    public event Action? OnListItemsCreatedEvent;

    /// <summary>Told at the end of the frame in which items came or went.</summary>
    public event Action? OnListItemsInitializedEvent;

    /// <summary>Told of each click on an item that is a <see cref="ListItemButton"/>.</summary>
    public event Action<ListItemButton>? OnItemClickEvent;

    private SceneObject Content => scrollContent ??= Object.Get<ScrollView>()?.Content?.Object ?? Object;

    public List<ListItemComponentBinding> GetCurrentListItems() => [.. _listItems];

    protected override void OnValueChanged(string? newValue)
    {
        string[] paths = string.IsNullOrEmpty(newValue) || newValue == Nothing ? [] : newValue.Split(',');
        while (_listItems.Count > paths.Length)
        {
            ReturnItemPrefab(_listItems[^1]);
            _listItems.RemoveAt(_listItems.Count - 1);
        }

        for (var i = 0; i < paths.Length; i++)
        {
            if (i < _listItems.Count)
            {
                _listItems[i].ContextPath = paths[i];
            }
            else
            {
                _listItems.Add(GetItemPrefab(Content, paths[i]));
            }
        }

        Guard.Raise(OnListItemsCreatedEvent);
        StartRoutine(AnnounceAfterLayout());
    }

    /// <summary>A new item. Its bindings know their values before they wake.</summary>
    private ListItemComponentBinding GetItemPrefab(SceneObject parent, string itemPath)
    {
        var built = prefab();
        var item = built.Get<ListItemComponentBinding>() ?? throw new InvalidOperationException($"'{built.Name}' is no item of a list.");
        item.context = context;
        item.ContextPath = itemPath;
        (item as ListItemButton)?.OnClickEvent += OnItemClick;
        built.SetParent(parent);
        built.Wake();
        return item;
    }

    private static void ReturnItemPrefab(ListItemComponentBinding item) => item.Object.Destroy();

    private void OnItemClick(ListItemButton item) => Guard.Raise(OnItemClickEvent, item);

    private IEnumerator AnnounceAfterLayout()
    {
        yield return Wait.EndOfFrame;
        Guard.Raise(OnListItemsInitializedEvent);
    }
}
