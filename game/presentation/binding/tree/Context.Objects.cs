using System.Collections;
using System.Reflection;

namespace Vrelworks.DataBinding.Core;

/// <content>Copies objects into the context.</content>
public partial class Context
{
    /// <summary>Copies the fields of several objects into the context. The path of each object ends with its index.</summary>
    public void LoadObjectsIntoContext(string path, IReadOnlyList<object> objects)
    {
        for (var i = 0; i < objects.Count; i++)
        {
            LoadObjectIntoContext($"{path}.{i}", objects[i]);
        }
    }

    /// <summary>
    /// Copies the public fields of an object into the context, except those that are null. The path of each value ends with the name of its
    /// field. The whole path is converted to lower case.
    /// </summary>
    public void LoadObjectIntoContext(string path, object data)
    {
        foreach (var field in data.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            var key = $"{path}.{field.Name}".ToLowerInvariant();
            switch (field.GetValue(data))
            {
                case null:
                    break;
                case IEnumerable elements and not string:
                    StoreEnumerableInContext(key, elements);
                    break;
                case var value:
                    StoreFieldInContext(key, value);
                    break;
            }
        }
    }

    public void StoreFieldInContext(string path, object? data) => SetValue(path, data);

    /// <summary>Copies the elements of a collection into the context. The path of each element ends with its index.</summary>
    public void StoreEnumerableInContext(string key, IEnumerable elements)
    {
        var index = 0;
        foreach (var element in elements)
        {
            SetValue($"{key}.{index}", element);
            index++;
        }
    }
}
