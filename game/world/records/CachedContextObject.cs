using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>
/// Caches an object from the framework's settings, because it is read many times per frame. Looks up the object again only after the
/// settings have changed.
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
