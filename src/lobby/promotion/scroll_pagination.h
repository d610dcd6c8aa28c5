#pragma once

#include "engine/core.h"

class ScrollRectSnapCs;
namespace engine {
class Toggle;
}

// One page's dot.
class PageBehaviour : public Component {
public:
    static PageBehaviour& AddTo(SceneObject& column);

    void InitPage(int page);
    void Activate() const { Show(true); }
    void Deactivate() const { Show(false); }
    int Page() const { return _page; }
    Ref<Toggle> PageToggle() const { return _toggle; }

private:
    void Show(bool current) const;

    Ref<SceneObject> _activePage, _inactivePage;
    Ref<Toggle> _toggle;
    int _page = 0;
};

// Keeps the dots' toggles in step with the pages that a carousel jumps to.
class ScrollPagination : public Component {
public:
    void InitScroll(ScrollRectSnapCs& scroll);
    void AddPage(const PageBehaviour& page);
    void RemovePage(const PageBehaviour& page);

private:
    void OnPageChanged(int page) const;

    std::vector<Ref<Toggle>> _toggles;
};

// A column of dots on the right edge of a tile, which is there for two pages or more.
class ScrollPaginationBehaviour : public Component {
public:
    static ScrollPaginationBehaviour& AddTo(SceneObject& tile);

    void AddPage();
    void RemovePage();  // the last, if any
    void ClearPages();
    void InitPages(int count);
    void ActivatePage(int number) const;
    int PageCount() const { return static_cast<int>(_scrollPages.size()); }
    ScrollPagination& Toggles() const { return *_scrollPagination; }

private:
    void Fit() const;

    Ref<ScrollPagination> _scrollPagination;
    std::vector<Ref<PageBehaviour>> _scrollPages;
};
