namespace Quenza.Core.Util;

/// <summary>Event data that identifies the changed property.</summary>
public class PropertyUpdatedEventArgs<TProp>(TProp property) : EventArgs
{
    public TProp Property { get; } = property;
}

/// <summary>
/// Raises an event when a property of its owner changes. The owner's setters call <see cref="TryNotifyPropertyUpdated"/>.
/// </summary>
public class PropertyUpdatedNotifier<TProp>
{
    public event EventHandler<PropertyUpdatedEventArgs<TProp>>? PropertyUpdated;

    /// <summary>Stores a new value and raises the event. Returns false and does nothing if the value is unchanged.</summary>
    public bool TryNotifyPropertyUpdated<TType>(ref TType current, TType value, TProp property)
    {
        if (EqualityComparer<TType>.Default.Equals(current, value))
        {
            return false;
        }

        current = value;
        NotifyPropertyUpdated(property);
        return true;
    }

    public void NotifyPropertyUpdated(TProp property) => PropertyUpdated?.Invoke(this, new PropertyUpdatedEventArgs<TProp>(property));
}
