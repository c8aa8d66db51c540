using System.Collections;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Shows an item for each path that its value names, such as "order.list.item.0,order.list.item.1". Each value builds all of them anew.</summary>
public sealed class ListComponentBinding : ComponentBinding<SceneObject, string>
{
    private const string Nothing = "null";

    private readonly List<ListItemComponentBinding> _listItems = [];

    /// <summary>Builds an item; its root carries a <see cref="ListItemComponentBinding"/>.</summary>
    public Func<SceneObject> prefab = null!;

    /// <summary>Where the items hang; when left out, the content of the scroll view on its object.</summary>
    public SceneObject? scrollContent;

    /// <summary>Whether a path stands for the same when the list is written anew, so that a finger goes on pressing what it pressed.</summary>
    public bool isSteady;

    /// <summary>Told when the items stand, before they are laid out.</summary>
    public event Action? OnListItemsCreatedEvent;

    /// <summary>Told at the end of the frame in which the items were built.</summary>
    public event Action? OnListItemsInitializedEvent;

    /// <summary>Told of each click on an item that is a <see cref="ListItemButton"/>.</summary>
    public event Action<ListItemButton>? OnItemClickEvent;

    private SceneObject Content => scrollContent ??= Object.Get<ScrollView>()?.Content?.Object ?? Object;

    public List<ListItemComponentBinding> GetCurrentListItems() => [.. _listItems];

    /// <summary>A new item that is still switched off, so that its bindings can be told their paths before they wake.</summary>
    public ListItemComponentBinding GetItemPrefab(SceneObject parent)
    {
        var built = prefab();
        built.SetActive(false);
        built.SetParent(parent);
        return built.Get<ListItemComponentBinding>() ?? throw new InvalidOperationException($"'{built.Name}' is no item of a list.");
    }

    public void ReturnItemPrefab(ListItemComponentBinding item)
    {
        item.Object.SetActive(false);
        item.Object.Destroy();
    }

    protected override void OnValueChanged(string? newValue)
    {
        var before = _listItems.ToArray();
        Clear();
        if (string.IsNullOrEmpty(newValue) || newValue == Nothing)
        {
            Guard.Raise(OnListItemsInitializedEvent);
            Guard.Raise(OnListItemsCreatedEvent);
            return;
        }

        foreach (var itemPath in newValue.Split(','))
        {
            Add(itemPath);
        }

        PassOn(before);
        Guard.Raise(OnListItemsCreatedEvent);
        StartRoutine(AnnounceAfterLayout());
    }

    private void Clear()
    {
        foreach (var item in _listItems)
        {
            item.Object.SetParent(null);
            ReturnItemPrefab(item);
        }

        _listItems.Clear();
    }

    /// <summary>Whoever moves over the list with the keyboard stays where he is, and whoever presses an item goes on pressing it.</summary>
    private void PassOn(ListItemComponentBinding[] before)
    {
        foreach (var old in before)
        {
            if (_listItems.Find(item => item.ContextPath == old.ContextPath) is not { } item)
            {
                continue;
            }

            if (isSteady)
            {
                EventSystem.TransferPress(old.Object, item.Object);
            }

            if (old.Object.Get<IFocusable>() is { } from && item.Object.Get<IFocusable>() is { } to)
            {
                Focus.Transfer(from, to);
            }
        }
    }

    private void Add(string itemPath)
    {
        var item = GetItemPrefab(Content);
        _listItems.Add(item);
        (item as ListItemButton)?.OnClickEvent += OnItemClick;
        item.ComponentContext = context;
        item.ContextPath = itemPath;
        item.Object.SetActive(true);
    }

    private void OnItemClick(ListItemButton item) => Guard.Raise(OnItemClickEvent, item);

    private IEnumerator AnnounceAfterLayout()
    {
        yield return Wait.EndOfFrame;
        Guard.Raise(OnListItemsInitializedEvent);
    }
}
