namespace Quenza.Core.Util;

/// <summary>Says which property has changed.</summary>
public class PropertyUpdatedEventArgs<TProp>(TProp property) : EventArgs
{
    public TProp Property { get; } = property;
}

/// <summary>Announces the changed properties of its owner, whose setters call <see cref="TryNotifyPropertyUpdated"/>.</summary>
public class PropertyUpdatedNotifier<TProp>
{
    public event EventHandler<PropertyUpdatedEventArgs<TProp>>? PropertyUpdated;

    /// <summary>Stores the value and announces the property; false, and nothing else, when the value is the same.</summary>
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
