using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>
/// Connects the parts of a menu with the values that they show. A value is named by its path in the tree, such as "player.gold"; within
/// the items of a list, and below <see cref="Under"/>, by the rest of its path.
/// </summary>
/// <example>
/// <code>
/// Ui.Scroll("products").Grid(3, 280).List("storage.popup.list.content", () => Ui.Column().Children(
///     Ui.BoundImage("sprite").Size(160, 160),
///     Ui.BoundText("name", Looks.Body)))
/// </code>
/// </example>
public static class Bindings
{
    extension(Ui)
    {
        /// <summary>A text that the game writes.</summary>
        public static UiBuilder BoundText(string path, TextStyle look) => Ui.Text("", look).Named(path).BindText(path);

        /// <summary>A picture that the game chooses; give it a size.</summary>
        public static UiBuilder BoundImage(string path) => Ui.Image("").Named(path).BindImage(path);
    }

    extension(UiBuilder part)
    {
        /// <summary>Writes the value into a text or onto a button.</summary>
        /// <param name="format">A longer text with {0} for the value.</param>
        public UiBuilder BindText(string path, string? format = null) =>
            part.Bind<Label>(format == null ? new TextBinding { path = path } : new TextMeshBinding { path = path, format = format });

        public UiBuilder BindImage(string path) => part.Bind<Image>(new ImageBinding { path = path });

        /// <summary>Colours a text or a picture.</summary>
        public UiBuilder BindColor(string path) => part.Object.Get<Label>() != null
            ? part.With(new TextColorBinding { path = path })
            : part.Bind<Image>(new ImageColorBinding { path = path });

        /// <summary>Shows a picture in colours or in grey.</summary>
        public UiBuilder BindMaterial(string path) => part.Bind<Image>(new ImageMaterialBinding { path = path });

        /// <summary>Fills a bar with a value from 0 to 1, at once or within some seconds.</summary>
        public UiBuilder BindFill(string path, float seconds = 0) => part.Bind<Image>(
            seconds > 0 ? new ImageFillBinding { path = path, fillAnimationLength = seconds } : new ProgressBinding { path = path });

        public UiBuilder BindSize(string path) => part.With(new RectFrameSizeBinding { path = path });

        public UiBuilder BindPosition(string path) => part.With(
            part.Object.Get<ScrollRectSnapBack>() == null
                ? new AnchoredPositionBinding { path = path }
                : new ScrollRectSnapBackPositionBinding { path = path });

        public UiBuilder BindScale(string path) => part.With(new ScaleBinding { path = path });

        /// <summary>Does at a click what the value says.</summary>
        public UiBuilder BindClick(string path) => part.With<Button>().With(new ButtonListenerBinding { path = path });

        /// <summary>Takes clicks while the value is true.</summary>
        public UiBuilder BindClickable(string path) => part.With<Button>().With(new ButtonInteractiveBinding { path = path });

        /// <summary>Is there while the value is true.</summary>
        public UiBuilder ShownIf(string path) => part.With(new GameObjectToggleBinding { path = path });

        /// <summary>Is there while the value is false.</summary>
        public UiBuilder HiddenIf(string path) => part.With(new GameObjectToggleBinding { path = path, invert = true });

        /// <summary>Is there while the value is one of these words.</summary>
        public UiBuilder ShownIn(string path, params ReadOnlySpan<string> words)
        {
            var binding = new StateBinding { path = path, otherwise = new State { disabledState = [part] } };
            foreach (var word in words)
            {
                binding.states.Add(new State { stateId = word, enabledState = [part] });
            }

            return part.With(binding);
        }

        /// <summary>Holds an item for each path that the value names. An item whose root is a button can be clicked.</summary>
        public UiBuilder List(string path, Func<UiBuilder> item, Action<ListItemButton>? onClick = null)
        {
            var list = new ListComponentBinding { path = path, prefab = () => BuildItem(item()) };
            list.OnItemClickEvent += onClick;
            return part.With(list);
        }

        /// <summary>Lets all paths on this part and below it begin with this one.</summary>
        public UiBuilder Under(string path) => part.With(new ListItemComponentBinding { path = path });

        /// <summary>Gives the part a name by which lessons point at it; letters only.</summary>
        public UiBuilder ForLessons(string id) => part.With<TutorialReferenceBinding>(
            binding => binding.references.Add(new TutorialReference { ID = id, sceneObject = part }));

        /// <summary>Puts a binding where the component is in which it shows its value: here or below.</summary>
        private UiBuilder Bind<TComponent>(ComponentBinding binding)
            where TComponent : Component
        {
            part.StoreIn(out TComponent component);
            component.Object.Add(binding);
            return part;
        }
    }

    private static UiBuilder BuildItem(UiBuilder item)
    {
        if (item.Object.Get<ListItemComponentBinding>() != null)
        {
            return item;
        }

        return item.With(item.Object.Get<Button>() == null ? new ListItemComponentBinding() : new ListItemButton());
    }
}
