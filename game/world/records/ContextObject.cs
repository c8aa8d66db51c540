using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>An object that lies in a context and is asked for many times a frame, so it is only looked up again when a context has changed.</summary>
/// <param name="load">Makes the object and puts it there when the context has none.</param>
internal sealed class ContextObject<T>(string contextName, string dataKey, Func<T> load)
    where T : class
{
    private T? _value;
    private int _changes;

    public T Value
    {
        get
        {
            var changes = Settings.ChangeCount;
            if (_value == null || _changes != changes)
            {
                _value = Settings.GetInstance().GetData(contextName, dataKey) as T ?? load();
                _changes = changes;
            }

            return _value;
        }
    }
}
