using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>
/// Caches an object of a framework context that is read many times per frame. The object is looked up again only after a context has
/// changed.
/// </summary>
/// <param name="load">Creates the object and adds it to the context. Called if the context does not contain it.</param>
internal sealed class CachedContextObject<T>(string contextName, string dataKey, Func<T> load)
    where T : class
{
    private T? _value;
    private int _lastChangeCount;

    public T Value
    {
        get
        {
            var changeCount = Settings.ChangeCount;
            if (_value == null || _lastChangeCount != changeCount)
            {
                _value = Settings.GetInstance().GetData(contextName, dataKey) as T ?? load();
                _lastChangeCount = changeCount;
            }

            return _value;
        }
    }
}
