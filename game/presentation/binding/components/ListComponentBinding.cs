using System.Collections;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>
/// Displays a list with an item for each path in its value, such as "order.list.item.0,order.list.item.1". All items are recreated when the
/// value changes.
/// </summary>
public sealed class ListComponentBinding : ComponentBinding<SceneObject, string>
{
    /// <summary>The bound value that stands for an empty list.</summary>
    internal const string EmptyListValue = "null";

    private readonly List<ListItemComponentBinding> _listItems = [];

    /// <summary>Creates an item. Its root must have a <see cref="ListItemComponentBinding"/>.</summary>
    public Func<SceneObject> prefab = null!;

    /// <summary>
    /// The parent of the items. If null, the content of the scroll view on the same object, or the object itself if it has no scroll view.
    /// </summary>
    public SceneObject? scrollContent;

    /// <summary>
    /// Whether a path refers to the same item after an update. If true, a press that began on the old item continues on the new one.
    /// </summary>
    public bool hasStablePaths;

    /// <summary>Raised when the items have been created, before they are laid out.</summary>
    public event Action? OnListItemsCreatedEvent;

    /// <summary>Raised at the end of the frame in which the items were created.</summary>
    public event Action? OnListItemsInitializedEvent;

    /// <summary>Raised for each click on an item that is a <see cref="ListItemButton"/>.</summary>
    public event Action<ListItemButton>? OnItemClickEvent;

    private SceneObject Content => scrollContent ??= Object.Get<ScrollView>()?.Content?.Object ?? Object;

    public List<ListItemComponentBinding> GetCurrentListItems() => [.. _listItems];

    /// <summary>Creates an inactive item, so that its bindings receive their paths before they are activated.</summary>
    public ListItemComponentBinding GetItemPrefab(SceneObject parent)
    {
        var newItem = prefab();
        newItem.SetActive(false);
        newItem.SetParent(parent);
        return newItem.Get<ListItemComponentBinding>()
            ?? throw new InvalidOperationException($"'{newItem.Name}' has no {nameof(ListItemComponentBinding)}.");
    }

    public void ReturnItemPrefab(ListItemComponentBinding item)
    {
        item.Object.SetActive(false);
        item.Object.Destroy();
    }

    protected override void OnValueChanged(string? newValue)
    {
        var oldItems = _listItems.ToArray();
        RemoveAllItems();
        if (string.IsNullOrEmpty(newValue) || newValue == EmptyListValue)
        {
            // An empty list needs no layout, so it is initialized at once.
            SafeInvoker.Raise(OnListItemsInitializedEvent);
            SafeInvoker.Raise(OnListItemsCreatedEvent);
            return;
        }

        foreach (var itemPath in newValue.Split(','))
        {
            AddItem(itemPath);
        }

        TransferInput(oldItems);
        SafeInvoker.Raise(OnListItemsCreatedEvent);
        StartCoroutine(RaiseInitializedAfterLayout());
    }

    private void RemoveAllItems()
    {
        foreach (var item in _listItems)
        {
            item.Object.SetParent(null);
            ReturnItemPrefab(item);
        }

        _listItems.Clear();
    }

    /// <summary>
    /// Transfers the keyboard focus from the old items to the new ones. If <see cref="hasStablePaths"/> is true, also transfers presses
    /// that have not ended.
    /// </summary>
    private void TransferInput(ListItemComponentBinding[] oldItems)
    {
        foreach (var oldItem in oldItems)
        {
            var newItem = _listItems.Find(item => item.ContextPath == oldItem.ContextPath);
            if (newItem == null)
            {
                continue;
            }

            if (hasStablePaths)
            {
                EventSystem.TransferPress(oldItem.Object, newItem.Object);
            }

            var oldFocusable = oldItem.Object.Get<IFocusable>();
            var newFocusable = newItem.Object.Get<IFocusable>();
            if (oldFocusable != null && newFocusable != null)
            {
                Focus.Transfer(oldFocusable, newFocusable);
            }
        }
    }

    private void AddItem(string itemPath)
    {
        var item = GetItemPrefab(Content);
        _listItems.Add(item);
        (item as ListItemButton)?.OnClickEvent += OnItemClick;
        item.ComponentContext = context;
        item.ContextPath = itemPath;
        item.Object.SetActive(true);
    }

    private void OnItemClick(ListItemButton item) => SafeInvoker.Raise(OnItemClickEvent, item);

    private IEnumerator RaiseInitializedAfterLayout()
    {
        yield return Wait.EndOfFrame;
        SafeInvoker.Raise(OnListItemsInitializedEvent);
    }
}
